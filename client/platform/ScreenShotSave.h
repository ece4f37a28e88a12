#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class Texture;
class WidgetTexture;
}  // namespace engine

namespace client {

/// Takes pictures of the whole screen and puts them where the device keeps its screenshots.
class ScreenShotSave : public engine::Component {
public:
    static inline engine::Ref<ScreenShotSave> Instance;

    /// Takes the picture at the end of this frame. The scripts hear where it is, or that the player does not let us
    /// store it.
    void CaptureScreenShotSave();
    /// The last picture, or null.
    const std::shared_ptr<engine::Texture>& GetShotTexture() const { return targetTexture; }
    /// "2026-12-18 14-05-09-1234", of now.
    static std::string GetCurTime();

protected:
    void OnStart() override { Instance = this; }

private:
    engine::Routine Capture();
    void SaveScreenShot(const std::filesystem::path& file, const std::string& bytes);

    std::shared_ptr<engine::Texture> targetTexture;

    BOOST_DESCRIBE_CLASS(ScreenShotSave, (Component), (), (), ())
};

/// Shows the last picture of the screen in a window, as wide as the screen is to its height.
class ScreenShotShare : public engine::Component {
public:
    engine::Ref<engine::WidgetTexture> targetTexture;

protected:
    void OnEnable() override;

private:
    BOOST_DESCRIBE_CLASS(ScreenShotShare, (Component), (targetTexture), (), ())
};

}  // namespace client
