/*
 * A fixture for tests of the user interface that need no picture: it builds the scene on a null
 * device and feeds made-up input through the real input queue. The helpers hang nodes under the
 * root or the panel, and every touch is pushed as an event and followed by one step of the loop.
 * Tests thus see the state after that frame, and a tap takes two frames or 0.2 seconds.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "engine/text/WidgetText.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetTexture.h"
#include "tests/engine/text/SquareFont.h"

/// A screen of 1334 by 750 pixels with a root, a camera and one panel. One UI unit is one pixel, and the middle of the
/// panel is the middle of the screen.
class Ui : public testing::Test {
protected:
    Ui() {
        // The input is shared by the whole program, so keys, fingers and settings of an earlier
        // test are wiped before it is tied to this loop.
        engine::Input::Current() = {};
        engine::Input::Current().RunIn(loop);
        engine::WidgetCamera::RunIn(loop);
        rootNode->Add<engine::WidgetRoot>();
        const engine::Ref<engine::Node> eye = engine::NewNode("camera");
        eye->SetPosition({0, 0, -10});
        const auto camera = eye->Add<engine::Camera>();
        camera->orthographic = true;
        // The camera sees 2 world units in height, so a world unit is 375 pixels. UI units
        // therefore hold only below the root, in local positions.
        camera->orthographicSize = 1;
        eye->Add<engine::WidgetCamera>();
        panel = Make("panel", rootNode)->Add<engine::WidgetPanel>();
    }

    static engine::Ref<engine::Node> Make(const std::string& name, engine::Ref<engine::Node> parent,
                                          glm::vec3 position = {}) {
        const engine::Ref<engine::Node> node = engine::NewNode(name);
        // Keeping the local pose lets the node take on the scale of its parent.
        node->SetParent(parent, engine::Keep::LocalPose);
        node->SetLocalPosition(position);
        return node;
    }
    template <class T>
    engine::Ref<T> AddWidget(const std::string& name, int depth = 0, glm::vec3 position = {}) {
        const engine::Ref<T> widget = Make(name, panel->GetNode(), position)->Add<T>();
        widget->SetDepth(depth);
        return widget;
    }
    engine::Ref<engine::WidgetLabel> AddLabel(const std::string& text) {
        const auto label = AddWidget<engine::WidgetLabel>("label");
        label->SetFont(std::make_shared<engine::SquareFont>());
        label->SetFontSize(20);
        label->SetOverflow(engine::WidgetLabel::Overflow::ResizeFreely);
        label->SetText(text);
        return label;
    }
    static void MakeTouchable(engine::Ref<engine::Widget> widget) {
        widget->GetNode().Add<engine::BoxCollider>();
        // The collider gets the size that the widget has now; after a later change of size it has
        // to be fitted again.
        widget->ResizeCollider();
    }

    /// In UI units from the middle of the screen.
    void Touch(engine::InputEvent::Kind kind, glm::vec2 place, int finger = 0) {
        // Half of 1334 by 750 moves the origin from the middle of the screen to its corner.
        engine::Input::Current().Push({.kind = kind, .finger = finger, .position = place + glm::vec2(667, 375)});
        loop.Step(0.1f);
    }
    void Press(glm::vec2 place) { Touch(engine::InputEvent::Kind::TouchBegan, place); }
    void Move(glm::vec2 place) { Touch(engine::InputEvent::Kind::TouchMoved, place); }
    void Release(glm::vec2 place) { Touch(engine::InputEvent::Kind::TouchEnded, place); }
    void Tap(glm::vec2 place) {
        Press(place);
        Release(place);
    }

    // Members are built in this order and before the body of the constructor, so the device is
    // there before any node and goes last.
    engine::RenderDevice device{{.kind = engine::DeviceKind::Null, .width = 1334, .height = 750}};
    engine::Loop loop;
    engine::Ref<engine::Node> rootNode = engine::NewNode("root");
    engine::Ref<engine::WidgetPanel> panel;
};
