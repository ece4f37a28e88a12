/*
 * Keeps each value in a vector of its kind, and in a separate entry list the key, the kind and the
 * index into that vector. The Push methods record the entry and then append the value; the Get
 * methods find the entry through PlaceOf, check its kind and read the value. Clear hands nested
 * images to the pool of the current thread, which clears them in turn, so a whole tree comes apart
 * from one call.
 */
#include "client/lua/objectDictionary2.h"

#include <algorithm>

#include "client/core/Logger.h"

namespace client {

inline std::size_t objectDictionary2::PlaceOf(double key) const {
    // With five keys in order, key 3 is at place 2 without a search. The range is tested before
    // the cast, so only numbers that fit an int are cast; 2.5 fails the last test and goes on.
    if (key >= 1 && key <= mInOrder && key == static_cast<int>(key)) return static_cast<std::size_t>(key) - 1;
    // When the ordered keys are the whole list, a key that failed the test above cannot be in it.
    return static_cast<std::size_t>(mInOrder) == list.size() ? list.size() : SearchPlace(key);
}

std::size_t objectDictionary2::SearchPlace(double key) const {
    constexpr std::size_t shortList = 16;
    if (list.size() <= shortList)
        return static_cast<std::size_t>(std::ranges::find(list, key, &Entry::key) - list.begin());

    // Entries are only appended until Clear, and their keys are unique, so the size of the map
    // tells how many are indexed already: with 20 in the map and 25 in the list, places 20 to 24
    // are added. This changes the image in a const method, so lookups in one image must not run at
    // the same time on two threads.
    for (std::size_t i = mPlaces.size(); i < list.size(); ++i)
        mPlaces.emplace(list[i].key, static_cast<std::uint32_t>(i));
    const auto place = mPlaces.find(key);
    return place == mPlaces.end() ? list.size() : place->second;
}

bool objectDictionary2::Set(Entry entry) {
    const std::size_t end = list.size();
    // The ordered run grows only while it is the whole list. Keys 1, 2, 5, 3 leave it at 2, and
    // the late 3 stands at place 3, where only a search finds it.
    if (entry.key == mInOrder + 1 && end == static_cast<std::size_t>(mInOrder)) {
        ++mInOrder;
    } else if (const std::size_t place = PlaceOf(entry.key); place < end) {
        list[place] = entry;
        return false;
    }
    list.push_back(entry);
    return true;
}

void objectDictionary2::PushDouble(double key, double value) {
    // The size before the append is the index that the value is about to get. With the two lines
    // swapped, the entry would point one past its value. The other Push methods rely on the same
    // order.
    Set({key, objectValueType::Double, static_cast<std::uint32_t>(doubleList.size())});
    doubleList.push_back(value);
}

void objectDictionary2::PushString(double key, std::string_view text) {
    Set({key, objectValueType::String, static_cast<std::uint32_t>(strList.size())});
    strList.emplace_back(text);
}

void objectDictionary2::PushDictionary(double key, std::unique_ptr<objectDictionary2> image) {
    Set({key, objectValueType::Dictionary, static_cast<std::uint32_t>(objList.size())});
    objList.push_back(std::move(image));
}

void objectDictionary2::PushBoolen(double key, bool flag) {
    Set({key, objectValueType::Boolen, static_cast<std::uint32_t>(boolList.size())});
    boolList.push_back(flag);
}

void objectDictionary2::PushBytes(double key, std::string bytes) {
    Set({key, objectValueType::Bytes, static_cast<std::uint32_t>(byteList.size())});
    byteList.push_back(std::move(bytes));
}

inline const objectDictionary2::Entry* objectDictionary2::Find(double key, objectValueType kind,
                                                               const char* complaint) const {
    const std::size_t place = PlaceOf(key);
    if (place == list.size()) return nullptr;
    if (list[place].kind == kind) return &list[place];
    Logger::Error(complaint, key);
    return nullptr;
}

bool objectDictionary2::GetDouble(double key, double& value) const {
    const Entry* entry = Find(key, objectValueType::Double, "GetDouble not find double key ={0}");
    // The output is written on a miss too, so nothing that the caller had in it survives.
    value = entry ? doubleList.at(entry->index) : 0;
    return entry;
}

bool objectDictionary2::GetString(double key, std::string& text) const {
    const std::size_t place = PlaceOf(key);
    // Numbers are taken out before Find, which would log them as the wrong kind.
    if (place < list.size() && list[place].kind == objectValueType::Double) {
        text = engine::FormatArgument(doubleList.at(list[place].index)).Text("G15");
        return true;
    }
    const Entry* entry = Find(key, objectValueType::String, "GetStringData not find string key ={0}");
    text = entry ? strList.at(entry->index) : std::string();
    return entry;
}

bool objectDictionary2::GetDictionary(double key, const objectDictionary2*& image) const {
    const Entry* entry = Find(key, objectValueType::Dictionary, "GetDictionaryData not find dictionary key ={0}");
    image = entry ? objList.at(entry->index).get() : nullptr;
    return entry;
}

bool objectDictionary2::GetBoolen(double key, bool& flag) const {
    const Entry* entry = Find(key, objectValueType::Boolen, "GetBoolen not find double key ={0}");
    // A stored false and a missing key both give false here; only the return value tells them
    // apart.
    flag = entry && boolList.at(entry->index);
    return entry;
}

bool objectDictionary2::GetBytes(double key, std::string& bytes) const {
    const Entry* entry = Find(key, objectValueType::Bytes, "GetBytes not find string key ={0}");
    bytes = entry ? byteList.at(entry->index) : std::string();
    return entry;
}

void objectDictionary2::Clear() {
    list.clear();
    // The run length and the map describe the list and must go with it, or a later key would be
    // sent to an old place.
    mInOrder = 0;
    if (!mPlaces.empty()) mPlaces.clear();
    strList.clear();
    doubleList.clear();
    for (auto& image : objList) objectDictionary2Pool::instance().PutObject(std::move(image));
    objList.clear();
    boolList.clear();
    byteList.clear();
}

objectDictionary2Pool& objectDictionary2Pool::instance() {
    // One pool for each thread needs no lock. An image goes to the pool of the thread that clears
    // it, whichever thread made it.
    thread_local objectDictionary2Pool pool;
    return pool;
}

std::unique_ptr<objectDictionary2> objectDictionary2Pool::GetObject() {
    if (_frees.empty()) return std::make_unique<objectDictionary2>();
    auto image = std::move(_frees.back());
    _frees.pop_back();
    return image;
}

void objectDictionary2Pool::PutObject(std::unique_ptr<objectDictionary2> image) {
    // Clearing on the way in is what lets GetObject hand out images without a check. The image
    // must not be null.
    image->Clear();
    _frees.push_back(std::move(image));
}

}  // namespace client
