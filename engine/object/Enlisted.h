#pragma once

#include <list>
#include <mutex>

namespace engine {

/// Keeps a list of all living objects of a class, wherever they are made. The class has it as its last member, behind
/// everything that a visitor reads.
template <class T>
class Enlisted {
public:
    explicit Enlisted(const T& object) {
        const std::lock_guard lock(All().mutex);
        mPlace = All().objects.insert(All().objects.end(), &object);
    }
    ~Enlisted() {
        const std::lock_guard lock(All().mutex);
        All().objects.erase(mPlace);
    }
    Enlisted(const Enlisted&) = delete;
    Enlisted& operator=(const Enlisted&) = delete;

    /// The oldest first. None comes or goes meanwhile, so the visitor must not make or drop one.
    template <class Visitor>
    static void ForEach(const Visitor& visit) {
        const std::lock_guard lock(All().mutex);
        for (const T* object : All().objects) visit(*object);
    }

private:
    struct List {
        std::mutex mutex;
        std::list<const T*> objects;
    };
    /// Never freed: some objects live until the program has ended.
    static List& All() {
        static List& list = *new List;
        return list;
    }

    typename std::list<const T*>::iterator mPlace;
};

}  // namespace engine
