#include <cstdio>

#include "client/world/CollapseInfoEx.h"
#include "engine/base/Files.h"
#include "engine/render/Model.h"

/// Finds out how the meshes of a model can be shown with fewer vertices, and writes that into an asset.
int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("collapse MODEL.glb ASSET\n", stderr);
        return 2;
    }
    const auto bytes = engine::ReadFile(arguments[1]);
    const auto model = bytes ? engine::Model::Read(*bytes, arguments[1]) : nullptr;
    client::CollapseInfoEx info;
    if (!model || !info.GenerateCollapseTriangleEx(*model)) {
        std::fprintf(stderr, "%s has no large mesh that moves\n", arguments[1]);
        return 1;
    }
    if (engine::WriteFile(arguments[2], info.Write())) return 0;
    std::fprintf(stderr, "%s cannot be written\n", arguments[2]);
    return 1;
}
