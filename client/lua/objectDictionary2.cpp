#include "client/lua/objectDictionary2.h"

#include <algorithm>
#include <cmath>

#include "client/core/Logger.h"

namespace client {

std::size_t objectDictionary2::PlaceOf(double key) const {
    constexpr std::size_t shortList = 16;
    if (key >= 1 && key <= static_cast<double>(mInOrder) && key == std::floor(key))
        return static_cast<std::size_t>(key) - 1;
    if (mInOrder == list.size()) return list.size();
    if (list.size() <= shortList)
        return static_cast<std::size_t>(std::ranges::find(list, key, &Entry::key) - list.begin());

    for (std::size_t i = mPlaces.size(); i < list.size(); ++i)
        mPlaces.emplace(list[i].key, static_cast<std::uint32_t>(i));
    const auto place = mPlaces.find(key);
    return place == mPlaces.end() ? list.size() : place->second;
}

bool objectDictionary2::Set(Entry entry) {
    const std::size_t place = PlaceOf(entry.key);
    if (place < list.size()) {
        list[place] = entry;
        return false;
    }
    if (mInOrder == list.size() && entry.key == static_cast<double>(mInOrder + 1)) ++mInOrder;
    list.push_back(entry);
    return true;
}

void objectDictionary2::PushDouble(double key, double value) {
    Set({key, objectValueType::Double, static_cast<std::uint32_t>(doubleList.size())});
    doubleList.push_back(value);
}

void objectDictionary2::PushString(double key, std::string text) {
    Set({key, objectValueType::String, static_cast<std::uint32_t>(strList.size())});
    strList.push_back(std::move(text));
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

const objectDictionary2::Entry* objectDictionary2::Find(double key) const {
    const std::size_t place = PlaceOf(key);
    return place < list.size() ? &list[place] : nullptr;
}

const objectDictionary2::Entry* objectDictionary2::Find(double key, objectValueType kind, const char* complaint) const {
    const Entry* entry = Find(key);
    if (!entry || entry->kind == kind) return entry;
    Logger::Error(complaint, key);
    return nullptr;
}

bool objectDictionary2::GetDouble(double key, double& value) const {
    const Entry* entry = Find(key, objectValueType::Double, "GetDouble not find double key ={0}");
    value = entry ? doubleList.at(entry->index) : 0;
    return entry;
}

bool objectDictionary2::GetString(double key, std::string& text) const {
    const Entry* entry = Find(key);
    if (entry && entry->kind == objectValueType::Double) {
        text = engine::FormatArgument(doubleList.at(entry->index)).Text("G15");
        return true;
    }
    entry = Find(key, objectValueType::String, "GetStringData not find string key ={0}");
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
    mInOrder = 0;
    mPlaces.clear();
    strList.clear();
    doubleList.clear();
    for (auto& image : objList)
        if (image) objectDictionary2Pool::instance().PutObject(std::move(image));
    objList.clear();
    boolList.clear();
    byteList.clear();
}

objectDictionary2Pool& objectDictionary2Pool::instance() {
    static objectDictionary2Pool pool;
    return pool;
}

std::unique_ptr<objectDictionary2> objectDictionary2Pool::GetObject() {
    {
        const std::lock_guard lock(locks);
        if (!_frees.empty()) {
            auto image = std::move(_frees.back());
            _frees.pop_back();
            return image;
        }
    }
    return std::make_unique<objectDictionary2>();
}

void objectDictionary2Pool::PutObject(std::unique_ptr<objectDictionary2> image) {
    image->Clear();
    const std::lock_guard lock(locks);
    _frees.push_back(std::move(image));
}

std::size_t objectDictionary2Pool::FreeCount() const {
    const std::lock_guard lock(locks);
    return _frees.size();
}

}  // namespace client
