/*
 * Sets up what the render tests share: a loop, a display without a window and a main camera, with
 * helpers that add further cameras and colored squares. A test changes the scene and calls Draw,
 * which runs one whole frame and returns its picture.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/animate/AnimateTypes.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/run/Loop.h"

/// A loop with a screen of 320 x 180 that no one sees, and an orthographic camera in which a unit is a pixel: the point
/// (x, y, any) is the pixel (x, y) from the bottom left.
class Stage : public testing::Test {
protected:
    explicit Stage(engine::DeviceKind kind = engine::DeviceKind::Headless) : display(loop, {kind, 320, 180, "Test"}) {
        engine::RegisterAnimateTypes(engine::Types::All());
        engine::RegisterRenderTypes(engine::Types::All());
        camera = AddCamera("Main");
    }

    static engine::Ref<engine::Camera> AddCamera(const std::string& name) {
        const auto node = engine::NewNode(name);
        node->SetLocalPosition({160, 90, -10});
        const auto camera = node->Add<engine::Camera>();
        camera->clear = engine::Camera::Clear::Color;
        camera->background = {0, 0, 0, 1};
        camera->orthographic = true;
        // This is half the height of the view, so 180 units meet 180 pixels. With the camera at
        // (160, 90) the lower left corner becomes (0, 0).
        camera->orthographicSize = 90;
        return camera;
    }

    /// A square that faces the camera.
    static engine::Ref<engine::MeshRenderer> AddSquare(glm::vec3 middle, float side, engine::Color color,
                                                       const std::string& shader = "Unlit") {
        const auto node = engine::NewNode("Square");
        node->SetLocalPosition(middle);
        node->SetLocalScale(glm::vec3(side));
        const auto renderer = node->Add<engine::MeshRenderer>();
        renderer->mesh = engine::Mesh::Quad();
        // Each square gets a material of its own, so changing the color or queue of one leaves the
        // others as they are.
        renderer->SetSharedMaterial(std::make_shared<engine::Material>(engine::Shader::BuiltIn(shader)));
        renderer->SharedMaterial()->SetColor("_Color", color);
        return renderer;
    }

    engine::Picture Draw() {
        loop.Step();
        return display.LastFrame();
    }

    // Must stay before the display, which is built with it and is destroyed first.
    engine::Loop loop;
    engine::Display display;
    engine::Ref<engine::Camera> camera;
};

inline std::ostream& operator<<(std::ostream& stream, engine::ByteColor color) {
    // The channels are bytes and would be printed as characters without the conversion.
    return stream << "(" << int(color.r) << ", " << int(color.g) << ", " << int(color.b) << ", " << int(color.a) << ")";
}
