#include "client/lists/GridPump.h"

#include <algorithm>

#include "client/lists/RecyclingGrid.h"
#include "engine/object/World.h"

namespace client {

void GridPump::Add(RecyclingGrid& grid) {
    if (std::ranges::find(mMoving, engine::Ref(grid)) == mMoving.end()) mMoving.push_back(grid);
}

void GridPump::Remove(const RecyclingGrid& grid) {
    std::erase_if(mMoving, [&](const auto& moving) { return moving.Get() == &grid; });
}

void GridPump::Run() {
    // Scripts that hear of a stop may start and stop others.
    for (const auto& grid : std::vector(mMoving))
        if (grid && std::ranges::find(mMoving, grid) != mMoving.end())
            engine::Guarded(*grid, [&] { grid->UpdateAnimation(); });
}

}  // namespace client
