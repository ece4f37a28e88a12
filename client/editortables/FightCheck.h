#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>

namespace client::DataTableEditor {

/// Rows that could not be read to their end, and tables that lack rows because of a fault: what is missing there is no
/// fault of its own.
struct DamagedRows {
    std::set<std::pair<std::string_view, int>> rows;
    std::set<std::string_view> tables;
};

/// Takes the loaded fight actions apart, into DicFightActionData, and checks what their rows name: other rows, animator
/// states and parameters, routes of bullets, and steps of pictures. Each fault is told once.
void CheckFights(const DamagedRows& damaged, const std::function<void(const std::string& fault)>& tell);

}  // namespace client::DataTableEditor
