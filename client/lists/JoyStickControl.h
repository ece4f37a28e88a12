#pragma once

#include <optional>
#include <string>

#include "client/lua/ProxyLuaCall.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEvents.h"

namespace client {

/// The knob of an on-screen stick, on a child of its base. It follows the finger that pressed it and tells the scripts
/// in which direction of the ground: callbackFunc(x, y, z, isHeld), in every frame and once more at the release. As
/// long as it is held, other fingers may touch too.
class JoyStickControl : public engine::Component, public engine::WidgetEvents {
public:
    enum class ShowType { Static, Dynamic };
    BOOST_DESCRIBE_NESTED_ENUM(ShowType, Static, Dynamic)

    std::string callbackFunc;
    /// The factor for the limits that scripts set.
    float Speed = 0.15f;
    /// A dynamic stick comes up under the finger that touches `area`.
    ShowType showType = ShowType::Static;
    engine::Ref<engine::Node> area;
    /// How fast the knob follows.
    float smoothSpeed = 10;
    /// Where the knob may go, in the space of the base.
    float leftX = -100, rightX = 100, topY = 100, bottomY = -100;

    void OnPress(bool pressed) override;
    void SetBorder(float left, float right, float top, float bottom);

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { Release(); }

private:
    struct Hold {
        int finger;
        /// The way from the knob to the finger, in pixels.
        glm::vec2 offset;
    };

    engine::Node& Base() const;
    void PressArea(bool pressed);
    void Grasp();
    void Release();
    void AddDepth(int depth) const;
    void MoveCallLua(bool isHeld);

    std::optional<Hold> mHold;
    ProxyLuaCall Lua_Drag;

    BOOST_DESCRIBE_CLASS(JoyStickControl, (Component),
                         (callbackFunc, Speed, showType, area, smoothSpeed, leftX, rightX, topY, bottomY, SetBorder),
                         (), ())
};

}  // namespace client
