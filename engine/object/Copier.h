#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/object/Types.h"

namespace engine {

class Node;

/// Copies trees of nodes with the described fields of their components. References inside the copied trees point into
/// the copies; all others stay as they are. No hook runs here.
class Copier {
public:
    Copier() : mWork(std::exchange(sSpare, {})) {}
    Copier(const Copier&) = delete;
    ~Copier();

    std::unique_ptr<Node> Copy(const Node& source);
    /// After the last tree: turns references to originals into references to their copies.
    void Connect();

private:
    struct Pair {
        const Component* from;
        Component* to;
        const TypeInfo* type;
    };

    void CopyFields(const Pair& pair);
    void ConnectValue(const ValueType& type, void* value);
    void ConnectFields(const TypeInfo& type, void* object);

    struct Work {
        std::vector<Pair> components;
        /// The new objects by the ids of their originals.
        std::vector<std::pair<std::uint32_t, Object*>> copies;
    };
    Work mWork;
    /// Keeps the memory for the next copier: large pieces are slow to allocate.
    static inline Work sSpare;
};

}  // namespace engine
