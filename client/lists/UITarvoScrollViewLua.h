#pragma once

#include "engine/object/Types.h"

namespace engine {
class WidgetRoot;
}

namespace client {

class UITarvoGridLua;

/// The axis along which a list scrolls, and the side where it begins.
enum class TarvoMovement { Horizontal, Vertical };
BOOST_DESCRIBE_ENUM(TarvoMovement, Horizontal, Vertical)
enum class TarvoLayout { Top, Bottom };
BOOST_DESCRIBE_ENUM(TarvoLayout, Top, Bottom)

/// Stands above a list and hands it what fingers do on its cells, and a second one that moves along with it.
class UITarvoScrollViewLua : public engine::Component {
public:
    engine::Ref<UITarvoGridLua> thisGrid, linkMoveGrid;
    TarvoMovement movement = TarvoMovement::Horizontal;
    TarvoLayout layout = TarvoLayout::Top;
    /// Content that fits the view cannot be pressed.
    bool disableDragIfFits = true;
    /// Added to the length of the panel's clip region.
    float AddClipSize = 0;
    bool mCanDrag = true;

    void Press(bool pressed);
    /// Moves the lists by a drag in pixels.
    void Drag(float dx, float dy);
    void DragOut();
    /// Moves the lists to an offset.
    void ReturnToOriginalPos(int value);
    void SetCanDrag(bool canDrag) { mCanDrag = canDrag; }

protected:
    void OnStart() override;

private:
    bool isPress = false;
    engine::Ref<engine::WidgetRoot> mRoot;

    BOOST_DESCRIBE_CLASS(UITarvoScrollViewLua, (Component),
                         (thisGrid, linkMoveGrid, movement, layout, disableDragIfFits, AddClipSize, mCanDrag, Press,
                          Drag, DragOut, ReturnToOriginalPos, SetCanDrag),
                         (), (isPress))
};

}  // namespace client
