#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/input/Input.h"

namespace engine {

/// A key as people name it.
struct KeyName {
    std::string name;
    Key key;
    /// The heading in the list of keys, such as "NUMERIC KEYS".
    std::string_view group;
};

/// All keys, ordered by their values; those of one group follow each other.
std::span<const KeyName> KeyNames();

}  // namespace engine
