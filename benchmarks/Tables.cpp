#include <benchmark/benchmark.h>

#include <boost/algorithm/string/split.hpp>
#include <sstream>

#include "benchmarks/Road.h"
#include "client/tables/Table.h"

using namespace client;

namespace {

const Roads tables("tables", [] {
    std::string text = "INT\nId\n";
    for (int i = 1; i <= 100'000; ++i)
        text += std::to_string(i) + "\t0\tSound/Fight/Slash.wav\t3\t1\t0.75\t5\t0\t0\t0.25\t0\t0\t3\t128\n";
    Compare(
        "a table of 100,000 rows and 14 columns", "reading its lines and splitting them",
        [&] { Table::Sound.Parse(text); },
        [&] {
            std::istringstream lines(text);
            std::string line;
            std::vector<std::string> cells;
            while (std::getline(lines, line)) {
                boost::split(cells, line, [](char c) { return c == '\t'; });
                benchmark::DoNotOptimize(cells);
            }
        });
    Table::Sound.Parse("");
});

}  // namespace
