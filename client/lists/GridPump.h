#pragma once

#include <vector>

#include "engine/object/Ref.h"

namespace client {

class RecyclingGrid;

/// Moves the lists of one kind that glide by themselves, one step in each frame. A list at rest is not in it.
class GridPump {
public:
    /// Does nothing for a list that is there already.
    void Add(RecyclingGrid& grid);
    void Remove(const RecyclingGrid& grid);
    void Run();

private:
    std::vector<engine::Ref<RecyclingGrid>> mMoving;
};

}  // namespace client
