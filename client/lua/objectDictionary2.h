#pragma once

#include <boost/unordered/unordered_flat_map.hpp>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// The kinds of values in an image. The numbers stand in stored files, but for the last, which never does.
enum class objectValueType : std::uint8_t { Double = 2, String = 3, Dictionary = 4, Bytes = 5, Boolen = 6 };

/// A script table as native code holds it: typed values under number keys, which are the field numbers of a message or
/// the places in a list. Keeps the order in which its keys came, since that is the order on the wire.
class objectDictionary2 {
public:
    struct Entry {
        double key;
        objectValueType kind;
        /// The place in the value list of that kind.
        std::uint32_t index;
    };

    /// Read only; see Set.
    std::vector<Entry> list;

    // All values in the order in which they came, also those whose key was given another one later.
    std::vector<double> doubleList;
    std::vector<std::string> strList;
    std::vector<std::unique_ptr<objectDictionary2>> objList;
    std::vector<bool> boolList;
    std::vector<std::string> byteList;

    void PushDouble(double key, double value);
    void PushString(double key, std::string_view text);
    void PushDictionary(double key, std::unique_ptr<objectDictionary2> image);
    void PushBoolen(double key, bool flag);
    void PushBytes(double key, std::string bytes);

    /// Lets a key name a value of the lists. A key that is there already keeps its place. False when it was there.
    bool Set(Entry entry);

    // Each is true when the key holds a value of that kind. Another kind is logged, a missing key is not.

    bool GetDouble(double key, double& value) const;
    /// Also gives a number as text.
    bool GetString(double key, std::string& text) const;
    bool GetDictionary(double key, const objectDictionary2*& image) const;
    bool GetBoolen(double key, bool& flag) const;
    bool GetBytes(double key, std::string& bytes) const;

    /// Empties it and gives all images inside back to the pool. Memory is kept for the next use.
    void Clear();

private:
    /// Where the key stands in the list; the length of the list when it is not there.
    std::size_t PlaceOf(double key) const;
    std::size_t SearchPlace(double key) const;
    const Entry* Find(double key, objectValueType kind, const char* complaint) const;

    /// How many entries at the start have the keys 1, 2, 3 …; in a list all have.
    int mInOrder = 0;
    /// The places in a long list, filled when a key is looked for there.
    mutable boost::unordered_flat_map<double, std::uint32_t> mPlaces;
};

/// Keeps images for reuse. Each thread has its own.
class objectDictionary2Pool {
public:
    static objectDictionary2Pool& instance();

    /// Always empty.
    std::unique_ptr<objectDictionary2> GetObject();
    void PutObject(std::unique_ptr<objectDictionary2> image);
    std::size_t FreeCount() const { return _frees.size(); }

private:
    std::vector<std::unique_ptr<objectDictionary2>> _frees;
};

}  // namespace client
