#pragma once

#include "engine/object/Ref.h"

namespace client {

class ColorViewer;
class MaterialViewer;
class TextureViewer;

/// The windows in which an inspector shows colours, pictures and materials.
struct Viewers {
    engine::Ref<ColorViewer> colors;
    engine::Ref<TextureViewer> textures;
    engine::Ref<MaterialViewer> materials;

    /// False when one was removed.
    bool AreThere() const { return colors && textures && materials; }
    void Close() const;
};

}  // namespace client
