/*
 * Reads a table file whole and decodes it, so that an unreadable file is an exception and not an
 * empty table.
 */
#include "client/editortables/TableInit.h"

#include <stdexcept>

#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace client::DataTableEditor {

std::string ReadTable(const std::string& path) {
    auto bytes = engine::ReadFile(path);
    if (!bytes) throw std::runtime_error("The file cannot be read.");
    return engine::DecodeText(std::move(*bytes));
}

}  // namespace client::DataTableEditor
