#include "client/lua/LuaBinder.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "client/core/Logger.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

struct Row {
    std::string_view table;
    LuaBinder::RegisterOperation operation;
};

Row rows[] = {{"scenefunction", {}},    {"soundfunction", {}},    {"windowfunction", {}},    {"EngineFunction", {}},
              {"TimelineFunction", {}}, {"CameraFunction", {}},   {"CharacterFunction", {}}, {"FightFunction", {}},
              {"UIFunction", {}},       {"CallCardFunction", {}}, {"SDKFunction", {}}};

}  // namespace

void LuaBinder::Provide(std::string_view table, RegisterOperation operation) {
    Row* row = std::ranges::find(rows, table, &Row::table);
    if (row == std::end(rows)) throw std::invalid_argument("no script table " + std::string(table));
    row->operation = std::move(operation);
}

void LuaBinder::Bind(LuaState& state) {
    const double start = engine::Time().Real();
    for (const Row& row : rows)
        if (row.operation) row.operation(state);
    Logger::Debug("Register lua type cost time: {0}", static_cast<float>(engine::Time().Real() - start));
}

}  // namespace client
