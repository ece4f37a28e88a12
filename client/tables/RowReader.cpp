/*
 * Reports a row that could not be read to its end: one error line, or a debug line followed by an
 * exception.
 */
#include "client/tables/RowReader.h"

#include "client/core/Logger.h"

namespace client {

void ReportRow(const RowFault& fault, const RowRules& rules, const std::string& file, std::string_view id) {
    static constexpr const char* damaged = "ERROR:Load table[{0}] id=[{1}] column=[{2}]";
    if (!rules.refuses) return Logger::Error(damaged, file, id, fault.column);
    Logger::Debug(damaged, file, id, fault.column);
    throw engine::FormatError(fault.reason);
}

}  // namespace client
