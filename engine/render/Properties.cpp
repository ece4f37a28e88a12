/*
 * Gives each property name a number and keeps values in rows sorted by it. A PropertyId looks its
 * name up once, in a table shared by the whole program; the sets then search by number alone.
 * Changes step a version, by which readers notice that values have to be sent again.
 */
#include "engine/render/Properties.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

namespace engine {
namespace {

// The keys of the map are views of the strings in the deque, which does not move its elements when
// it grows at the end; a vector would leave them dangling.
struct Names {
    std::deque<std::string> names;
    std::unordered_map<std::string_view, int> numbers;
};

Names& AllNames() {
    static Names names;
    return names;
}

PropertyId ScaleOffsetId(PropertyId texture) {
    return PropertyId(texture.Name() + "_ST");
}

template <class T>
T As(const PropertyValue* value) {
    const T* found = value ? std::get_if<T>(value) : nullptr;
    return found ? *found : T{};
}

}  // namespace

PropertyId::PropertyId(std::string_view name) {
    Names& all = AllNames();
    if (const auto known = all.numbers.find(name); known != all.numbers.end()) {
        mIndex = known->second;
        return;
    }
    mIndex = static_cast<int>(all.names.size());
    all.names.emplace_back(name);
    all.numbers.emplace(all.names.back(), mIndex);
}

const std::string& PropertyId::Name() const {
    return AllNames().names[static_cast<std::size_t>(mIndex)];
}

// The counter is shared by all sets, so two sets that were changed hold different versions; 0
// stays with untouched ones.
void PropertySet::MarkChanged() {
    static unsigned last = 0;
    mVersion = ++last;
}

// Finds the row of the id, or the place where it has to be inserted to keep the order.
std::vector<PropertySet::Row>::const_iterator PropertySet::Place(PropertyId id) const {
    return std::ranges::lower_bound(mRows, id, {}, &Row::id);
}

// Setting an equal value leaves the version alone, so programs need not get their uniforms again.
void PropertySet::Set(PropertyId id, PropertyValue value) {
    const auto place = mRows.begin() + (Place(id) - mRows.cbegin());
    if (place == mRows.end() || place->id != id)
        mRows.insert(place, {id, std::move(value)});
    else if (place->value != value)
        place->value = std::move(value);
    else
        return;
    MarkChanged();
}

void PropertySet::Remove(PropertyId id) {
    MarkChanged();
    std::erase_if(mRows, [&](const Row& row) { return row.id == id; });
}

void PropertySet::Clear() {
    MarkChanged();
    mRows.clear();
}

const PropertyValue* PropertySet::FindOwn(PropertyId id) const {
    const auto place = Place(id);
    return place != mRows.end() && place->id == id ? &place->value : nullptr;
}

const PropertyValue* PropertySet::Find(PropertyId id) const {
    if (const PropertyValue* own = FindOwn(id)) return own;
    const PropertySet* defaults = Defaults();
    return defaults ? defaults->Find(id) : nullptr;
}

float PropertySet::GetFloat(PropertyId id) const {
    return As<float>(Find(id));
}
glm::vec4 PropertySet::GetVector(PropertyId id) const {
    return As<glm::vec4>(Find(id));
}
std::shared_ptr<Texture> PropertySet::GetTexture(PropertyId id) const {
    return As<std::shared_ptr<Texture>>(Find(id));
}

Color PropertySet::GetColor(PropertyId id) const {
    const glm::vec4 vector = GetVector(id);
    return {vector.x, vector.y, vector.z, vector.w};
}

// A texture without scale and offset is shown as it is, so a missing value must not read as zeros
// here.
glm::vec4 PropertySet::ScaleAndOffset(PropertyId texture) const {
    const PropertyId id = ScaleOffsetId(texture);
    return Find(id) ? GetVector(id) : glm::vec4(1, 1, 0, 0);
}

glm::vec2 PropertySet::GetTextureScale(PropertyId texture) const {
    const glm::vec4 both = ScaleAndOffset(texture);
    return {both.x, both.y};
}

glm::vec2 PropertySet::GetTextureOffset(PropertyId texture) const {
    const glm::vec4 both = ScaleAndOffset(texture);
    return {both.z, both.w};
}

// Both halves share one vector, so the offset is read back, possibly from the defaults, and
// written along.
void PropertySet::SetTextureScale(PropertyId texture, glm::vec2 scale) {
    SetVector(ScaleOffsetId(texture), glm::vec4(scale, GetTextureOffset(texture)));
}

void PropertySet::SetTextureOffset(PropertyId texture, glm::vec2 offset) {
    SetVector(ScaleOffsetId(texture), glm::vec4(GetTextureScale(texture), offset));
}

PropertySet& GlobalProperties() {
    // Never destroyed: its textures would otherwise go after the device's driver.
    static PropertySet& global = *new PropertySet;
    return global;
}

}  // namespace engine
