#pragma once

#include <string>

namespace client {

/// Reads a member of a component in the scene for whoever looks for a fault: "Object/Child/width" gives "width , 40" to
/// the script entry GetInfoByPathResult. The first component with a public member of that name answers.
void GetInfoByPath(const std::string& path);

}  // namespace client
