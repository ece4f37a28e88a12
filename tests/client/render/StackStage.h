/*
 * Prepares a stage on which tests of the camera stack can run. The constructor registers the
 * types, makes the manager and fills a set of data, but leaves it to the test to hand that data
 * over with FillResources. Until then a test may still change it. The helpers add a second camera
 * on top of the first and read back which passes a camera ran.
 */
#pragma once

#include "client/core/GameLayer.h"
#include "client/render/CameraStackData.h"
#include "client/render/CameraStackManager.h"
#include "client/render/Registration.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/PostEffects.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/engine/render/Stage.h"

/// A stage with a camera stack, which still waits for its data.
class StackStage : public Stage {
protected:
    StackStage() {
        engine::RegisterWidgetTypes(engine::Types::All());
        client::RegisterRender(engine::Types::All());
        manager = client::CameraStackManager::RuntimeInitializeModule();
        data->memoryProfile = std::make_shared<engine::VolumeProfile>();
        // Takes out all colour, so a picture that uses this profile is easy to tell by its grey.
        data->memoryProfile->Add<engine::ColorAdjustments>()->saturation.Override(-1);
        data->uiLightProfile = std::make_shared<engine::VolumeProfile>();
        data->rendererData = std::make_shared<engine::ForwardRendererConfig>();
        data->boxBlurData = std::make_shared<client::DualBoxBlurData>();
        data->boxBlurData->dualBlurMaterial = std::make_shared<engine::Material>(engine::Shader::BuiltIn("BoxBlur"));
        // A layer's number, while the two masks below hold bits. Both masks contain PostMask, so
        // volumes on that layer reach the cameras and the overlay alike.
        data->overlayVolumeLayer = client::GAMELAYER::Number(client::GAMELAYER::UI);
        data->cameraVolumeLayerMask = 1 | client::GAMELAYER::PostMask;
        data->overlayVolumeLayerMask = client::GAMELAYER::Mask(client::GAMELAYER::UI) | client::GAMELAYER::PostMask;
    }
    // The flag is static and would stay set for the tests that follow.
    ~StackStage() override { engine::DepthOfField::freeze = false; }

    /// The camera of the windows, which sees layer 5.
    void AddWindows() {
        windows = AddCamera("Windows");
        windows->cullingMask = 1 << 5;
        // The main camera gives up layer 5, or the windows would be drawn by both cameras.
        camera->cullingMask = ~windows->cullingMask;
        windows->GetNode().Add<engine::CameraPipelineData>()->cameraType = engine::CameraType::Overlay;
        // Replaces the whole list, so cameras stacked before are dropped.
        DataOf(camera).cameraStack = {windows};
    }
    static engine::CameraPipelineData& DataOf(engine::Ref<engine::Camera> of) {
        // Adds the data if the camera has none yet, so the reference can be used at once.
        return *of->GetNode().GetOrAdd<engine::CameraPipelineData>();
    }

    // One line for each pass, its name and event, in the order of the trace; empty if no row has
    // this camera's name.
    std::string Trace(const std::string& cameraName) {
        std::string text;
        for (const engine::TraceRow& row : display.Pipeline().Trace())
            if (row.camera == cameraName) text += row.pass + " " + std::to_string(row.event) + "\n";
        return text;
    }

    engine::Ref<client::CameraStackManager> manager;
    std::shared_ptr<client::CameraStackData> data = std::make_shared<client::CameraStackData>();
    engine::Ref<engine::Camera> windows;
};
