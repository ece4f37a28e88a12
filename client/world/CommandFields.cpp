/*
 * Splits a command once and converts its fields when they are asked for. Int and Float read
 * through Text, so a missing field is reported as such before any conversion is tried.
 */
#include "client/world/CommandFields.h"

#include <stdexcept>

#include "engine/base/Numbers.h"
#include "engine/base/Text.h"

namespace client {

CommandFields::CommandFields(std::string_view command, char separator)
    : mCommand(command), mFields(engine::Split(command, separator)) {}

const std::string& CommandFields::Text(std::size_t field) const {
    if (field < mFields.size()) return mFields[field];
    // Fields count from 0 in the code but from 1 in the message: Vector on "1,2" complains about
    // field 3.
    throw std::invalid_argument("\"" + mCommand + "\" has no field " + std::to_string(field + 1));
}

int CommandFields::Int(std::size_t field) const {
    if (const auto number = engine::ParseInt32(Text(field))) return *number;
    throw std::invalid_argument("\"" + Text(field) + "\" in \"" + mCommand + "\" is no whole number");
}

float CommandFields::Float(std::size_t field) const {
    if (const auto number = engine::ParseReal(Text(field))) return static_cast<float>(*number);
    throw std::invalid_argument("\"" + Text(field) + "\" in \"" + mCommand + "\" is no number");
}

}  // namespace client
