#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"

namespace client {

/// The fields of a command that scripts send as text. What is missing, or no number, throws std::invalid_argument.
class CommandFields {
public:
    CommandFields(std::string_view command, char separator);

    const std::string& Text(std::size_t field) const;
    int Int(std::size_t field) const;
    float Float(std::size_t field) const;
    /// The first three fields.
    glm::vec3 Vector() const { return {Float(0), Float(1), Float(2)}; }

private:
    std::string mCommand;
    std::vector<std::string> mFields;
};

}  // namespace client
