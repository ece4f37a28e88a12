/*
 * Fills one kind of row directly from texts, without a table line to read cells from.
 */
#include "client/tables/Records.h"

#include "client/tables/TableText.h"

namespace client {

void FullDictionaryRecord::OnInitByData(int id, std::string_view desc, std::string_view content) {
    Id = id;
    Desc.assign(OnOneLine(desc));
    ChineseContent.clear();
    EnglishContent.assign(OnOneLine(content));
}

}  // namespace client
