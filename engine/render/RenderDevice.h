#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/math/Types.h"
#include "engine/render/RenderState.h"

struct SDL_Window;

namespace engine {

class RenderTexture;
class Texture;

enum class DeviceKind {
    Window,    ///< a window, or headless where there is no display
    Headless,  ///< the same pixels, shown nowhere
    Null       ///< draws nothing; for tests of logic
};

struct DeviceOptions {
    DeviceKind kind = DeviceKind::Window;
    int width = 640;
    int height = 360;
    std::string title = "Game";
};

/// The graphics driver. One exists at a time; shared data of the picture may live longer than it.
class RenderDevice {
public:
    /// Throws when there is no usable driver.
    explicit RenderDevice(const DeviceOptions& options = {});
    ~RenderDevice();
    RenderDevice(const RenderDevice&) = delete;
    RenderDevice& operator=(const RenderDevice&) = delete;
    /// Null when none is open.
    static RenderDevice* Find();
    static RenderDevice& Current();

    /// False for a null device: then nothing may be asked of the driver.
    bool Draws() const { return mKind != DeviceKind::Null; }
    /// Never the same for two devices.
    unsigned Id() const { return mId; }
    /// Null without a window.
    SDL_Window* Window() const { return mWindow; }
    /// False while the window is minimised: then nothing needs to be drawn.
    bool IsVisible() const;
    /// Whether pictures with floating-point colours can be drawn into.
    bool HasFloatTargets() const { return mHasFloatTargets; }
    /// How much finer pictures can be read along a slope than across it; 1 where the driver can't.
    float MostAnisotropy() const { return mMostAnisotropy; }

    /// The last finished frame; cameras without a target of their own end up here.
    const std::shared_ptr<RenderTexture>& Screen() const { return mScreen; }
    int Width() const;
    int Height() const;
    /// Without a window only; a window is resized by the player.
    void Resize(int width, int height);
    /// Follows the size of the window. Called before each frame.
    void BeginFrame();
    /// Shows the last frame in the window, if there is one.
    void Present();
    /// How many refreshes of the screen Present waits for (vertical sync): 1 at first.
    void WaitForScreen(int refreshes);

    // For the drawing code of this folder.

    /// How many textures a program may read: as many as every driver allows.
    static constexpr int TextureUnits = 32;
    void BindTarget(const Texture* color, const Texture* depth);
    /// In pixels of the target: the area that clip space covers, and the one outside of which nothing changes.
    void SetArea(const Rect& view, const std::optional<Rect>& scissor);
    /// Binds a texture for reading pixels; draws keep their target.
    void BindSource(const Texture& color);
    void BindTexture(int unit, unsigned name, bool isCube = false);
    void BindForUpload(unsigned name, bool isCube = false);
    void UseProgram(unsigned name);
    void BindVertices(unsigned name);
    void Apply(const RenderState& state);
    /// Names what follows for graphics debuggers.
    void BeginGroup(const std::string& name);
    void EndGroup();
    void ForgetTexture(unsigned name);
    void ForgetVertices(unsigned name);
    void ForgetProgram(unsigned name);
    /// Stand in where a shader wants a picture and has none: "white", "black", "gray" or "bump"; "cube" for a cube.
    const std::shared_ptr<Texture>& Plain(const std::string& name);

private:
    bool OpenWindow(const DeviceOptions& options);
    void OpenHeadless();
    void PrepareDriver();
    void Bind(unsigned place, const Texture* color, const Texture* depth);
    void SelectUnit(int unit);

    DeviceKind mKind;
    unsigned mId;
    SDL_Window* mWindow = nullptr;
    /// An SDL context with a window, an EGL context without one.
    void* mContext = nullptr;
    int mRefreshes = 1;
    void* mDisplay = nullptr;
    bool mHasFloatTargets = false;
    float mMostAnisotropy = 1;
    bool mHasGroups = false;
    std::shared_ptr<RenderTexture> mScreen;
    std::map<std::string, std::shared_ptr<Texture>> mPlain;

    // The state that the driver has.
    std::map<std::pair<unsigned, unsigned>, unsigned> mFramebuffers;
    unsigned mTarget = 0;
    glm::ivec4 mView{-1}, mScissor{-1};
    bool mHasScissor = false;
    unsigned mTextures[TextureUnits] = {};
    unsigned mCubes[TextureUnits] = {};
    int mUnit = 0;
    unsigned mProgram = 0;
    unsigned mVertices = 0;
    RenderState mState;
    bool mStateKnown = false;
};

/// The size of the screen in pixels; that of the default DeviceOptions while no device is open.
glm::ivec2 ScreenSize();

}  // namespace engine
