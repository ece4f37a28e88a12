/*
 * Builds the world in which windows can be opened without the game around it. The constructor
 * registers the types that templates name, ties input and the widget camera to the loop, starts
 * the scripts and then assembles the root. Tests fill the bundles through AddTemplate, open
 * windows on root and look them up with Window.
 */
#pragma once

#include "client/core/GameLayer.h"
#include "client/render/Registration.h"
#include "client/ui/Registration.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/Registration.h"
#include "client/ui/events/Registration.h"
#include "engine/input/Input.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTypes.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/client/resources/TestBundles.h"
#include "tests/client/ui/Scripts.h"

namespace client {

/// A UI root with two layers on a screen of 1334 by 750 pixels, one for each UI unit.
class WithWindows : public WithScripts {
protected:
    WithWindows() {
        GAMELAYER::Register();
        engine::RegisterPhysicsTypes(engine::Types::All());
        engine::RegisterRenderTypes(engine::Types::All());
        engine::RegisterWidgetTypes(engine::Types::All());
        RegisterRender(engine::Types::All());
        RegisterUi(engine::Types::All());
        RegisterBindings(engine::Types::All());
        RegisterEvents(engine::Types::All());
        // The input is shared by the whole process, so what an earlier test pressed is cleared
        // here.
        engine::Input::Current() = {};
        engine::Input::Current().RunIn(loop);
        engine::WidgetCamera::RunIn(loop);
        StartScripts();
        // Each window shown leaves a note with its id, which tests read through Calls().
        Run("function UiManagerOnShow(name, id) Note('shown', name, id) end");
        LuaCall::Init();
        // Drops what the preparations have logged, so that tests can compare the whole log with
        // their own messages.
        log.Take();

        const auto node = engine::NewNode("UIRootLua");
        // The node stays inactive until its parts are in place, so that the root wakes up with its
        // camera and layers already set.
        node->SetActive(false);
        root = node->Add<UIRootLua>();
        root->UIRoot = node->Add<engine::WidgetRoot>();
        node->Add<engine::WidgetPanel>();
        root->UiCamera = engine::NewNode("Camera", node);
        const auto camera = root->UiCamera->Add<engine::Camera>();
        camera->orthographic = true;
        camera->orthographicSize = 1;
        root->UiCamera->Add<engine::WidgetCamera>();
        // The order gives the index that callers pass as the layer: 0 for "Low", 1 for "High".
        for (const char* layer : {"Low", "High"}) {
            root->list.push_back(engine::NewNode(layer, node));
            root->list.back()->Add<engine::WidgetPanel>();
        }
        node->SetActive(true);
        root->UiCamera->SetPosition({0, 0, -10});
    }

    void AddTemplate(const std::string& path, const std::string& json) {
        // Types must be registered before this reads the components by their names. A second call
        // with the same path replaces the asset.
        bundles->assets[path] = engine::ReadTemplate(json, path, {});
    }
    engine::Ref<engine::Node> Window(const std::string& name) const {
        // A window without a frame gives null, while a hidden one is still found.
        const auto* frame = root->GetUIFrame(name);
        return frame ? frame->UI : nullptr;
    }

    engine::Ref<TestBundles> bundles = engine::NewNode("Bundles")->Add<TestBundles>();
    // Becomes empty when the root is destroyed, which the test with a second root relies on.
    engine::Ref<UIRootLua> root;
};

}  // namespace client
