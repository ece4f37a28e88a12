/*
 * Opens an OpenGL ES 3 context, in an SDL window or through EGL without one, and stands between
 * the engine and the driver's state. The constructor opens the context, reads what the driver can
 * do and makes the screen texture, which Present later copies to the window. Bindings and render
 * state are mirrored in members, so that calls which would change nothing are left out. The mirror
 * holds only while other code changes this state through these methods. DriverObject ties a driver
 * name to the device that made it and deletes most kinds through the Forget methods, which keep
 * the mirror right.
 */
#include "engine/render/RenderDevice.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
// Needs the types of the header above.
#include <GLES2/gl2ext.h>
#include <SDL.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/platform/Device.h"
#include "engine/render/DriverObject.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

// Set by the constructor and cleared by the destructor. DriverObject reaches the device through
// it, so names that outlive the device are noticed instead of being passed to a driver that has
// gone.
RenderDevice* current = nullptr;

// This table and the three below are indexed by the integer value of the engine's enums, so their
// order must follow the enumerators.
constexpr GLenum CompareNames[] = {GL_ALWAYS,  GL_NEVER,    GL_LESS,   GL_EQUAL, GL_LEQUAL,
                                   GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
constexpr GLenum FactorNames[] = {GL_ZERO,
                                  GL_ONE,
                                  GL_DST_COLOR,
                                  GL_SRC_COLOR,
                                  GL_ONE_MINUS_DST_COLOR,
                                  GL_SRC_ALPHA,
                                  GL_ONE_MINUS_SRC_COLOR,
                                  GL_DST_ALPHA,
                                  GL_ONE_MINUS_DST_ALPHA,
                                  GL_SRC_ALPHA_SATURATE,
                                  GL_ONE_MINUS_SRC_ALPHA};
constexpr GLenum BlendNames[] = {GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT, GL_MIN, GL_MAX};
constexpr GLenum StencilNames[] = {GL_KEEP, GL_ZERO,   GL_REPLACE,   GL_INCR,
                                   GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};

void Switch(GLenum what, bool on) {
    on ? glEnable(what) : glDisable(what);
}

// Rounds position and size separately and raises negative sizes to 0, as glViewport and glScissor
// refuse those. A rect of (10.4, 0, 99.6, -3) becomes (10, 0, 100, 0); a negative position stays.
glm::ivec4 WholePixels(const Rect& rect) {
    const glm::ivec4 pixels = glm::round(glm::vec4(rect.x, rect.y, rect.width, rect.height));
    return {pixels.x, pixels.y, glm::max(glm::ivec2(pixels.z, pixels.w), 0)};
}

}  // namespace

// A name counts only under the device that made it. Another device may hand out the same number
// for something else, so the ids are compared as well.
bool DriverObject::IsMade() const {
    return mName && current && current->Id() == mDevice;
}

// Releases the earlier object first, so calling it again replaces the object and leaks nothing.
// The device's id is kept beside the name for IsMade.
unsigned DriverObject::Make() {
    Release();
    switch (mKind) {
        case Kind::Texture:
            glGenTextures(1, &mName);
            break;
        case Kind::Buffer:
            glGenBuffers(1, &mName);
            break;
        case Kind::VertexArray:
            glGenVertexArrays(1, &mName);
            break;
        case Kind::Program:
            mName = glCreateProgram();
            break;
    }
    mDevice = RenderDevice::Current().Id();
    return mName;
}

// Textures, vertex arrays and programs go through the device because it remembers which are bound;
// it keeps no record of buffers, so those are deleted directly. If the device that made the name
// is gone, the name is just dropped, since its context took the object along.
void DriverObject::Release() {
    if (IsMade()) switch (mKind) {
            case Kind::Texture:
                current->ForgetTexture(mName);
                break;
            case Kind::Buffer:
                glDeleteBuffers(1, &mName);
                break;
            case Kind::VertexArray:
                current->ForgetVertices(mName);
                break;
            case Kind::Program:
                current->ForgetProgram(mName);
                break;
        }
    mName = 0;
}

// A window that can't be opened turns the kind into Headless, which the next line then opens; a
// null device opens neither. `current` is set only after that, so a failure to open leaves it null
// and another device may be tried.
RenderDevice::RenderDevice(const DeviceOptions& options) : mKind(options.kind) {
    if (current) throw std::logic_error("There is a render device already.");
    static unsigned last = 0;
    mId = ++last;
    if (mKind == DeviceKind::Window && !OpenWindow(options)) mKind = DeviceKind::Headless;
    if (mKind == DeviceKind::Headless) OpenHeadless();
    // Once the gyroscope is read, SDL would hold SIGTERM back for the next frame. Without a window it ends the program.
    if (!mWindow) SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    current = this;
    if (Draws()) PrepareDriver();
    // Makes the screen in the requested size first, so that there is one even without a window.
    // BeginFrame then replaces it if the window's drawable size differs, as on dense displays.
    Resize(options.width, options.height);
    BeginFrame();
}

// The order matters: the textures held here are let go while `current` is set and the context
// lives, because DriverObject::Release needs both. Clearing `current` then makes objects held
// elsewhere count as not made, and the context goes last.
RenderDevice::~RenderDevice() {
    mPlain.clear();
    mScreen.reset();
    for (const auto& [attachments, name] : mFramebuffers) glDeleteFramebuffers(1, &name);
    current = nullptr;
    if (mWindow) {
        SDL_GL_DeleteContext(mContext);
        SDL_DestroyWindow(mWindow);
    } else if (mContext) {
        // The display itself stays: drivers do not survive its end cleanly.
        eglMakeCurrent(mDisplay, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(mDisplay, mContext);
    }
}

RenderDevice* RenderDevice::Find() {
    return current;
}

RenderDevice& RenderDevice::Current() {
    if (!current) throw std::logic_error("There is no render device.");
    return *current;
}

/// False where there is no display.
bool RenderDevice::OpenWindow(const DeviceOptions& options) {
    // Asks SDL for a real OpenGL ES driver through EGL, rather than an ES profile of the desktop's
    // OpenGL.
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    // These two drivers of SDL show nothing, so they count as having no display, and the caller
    // goes on headless.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (driver == "offscreen" || driver == "dummy") {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return false;
    }
    // SDL reads these attributes when it creates the window and the context, so they must be set
    // before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    mWindow = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                               options.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    mContext = mWindow ? SDL_GL_CreateContext(mWindow) : nullptr;
    if (mContext) {
        float density = 0;
        if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(mWindow), &density, nullptr, nullptr) == 0 && density > 0)
            ThisDevice().screenDensity = density;
        // Must agree with the initial 1 of mRefreshes, since WaitForScreen leaves out the call
        // when the number is unchanged.
        SDL_GL_SetSwapInterval(1);
        return true;
    }
    // The error is read before the window is destroyed, as further SDL calls may replace it.
    // mWindow must be null afterwards: the other methods and the destructor tell by it whether
    // there is a window.
    LogWarning(std::string("There is no window: ") + SDL_GetError());
    if (mWindow) SDL_DestroyWindow(mWindow);
    mWindow = nullptr;
    return false;
}

void RenderDevice::OpenHeadless() {
    // An extension function, which has to be looked up at run time; where it is missing, the
    // display stays null and the check below throws.
    const auto getDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    mDisplay = getDisplay ? getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr) : nullptr;
    if (!mDisplay || !eglInitialize(mDisplay, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API))
        throw std::runtime_error("There is no graphics driver that works without a display.");
    // EGL_SURFACE_TYPE has to be named, because its default asks for configurations that can draw
    // into windows, and a driver without a display may offer none.
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_DONT_CARE, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglChooseConfig(mDisplay, wanted, &config, 1, &count);
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    // Without a fitting configuration it tries a context that has none, which some drivers allow;
    // if this one doesn't, the check below throws.
    mContext = eglCreateContext(mDisplay, count ? config : nullptr, EGL_NO_CONTEXT, version);
    // The context is made current without any surface, so there is no default framebuffer to draw
    // into and pictures have to go into textures.
    if (!mContext || !eglMakeCurrent(mDisplay, EGL_NO_SURFACE, EGL_NO_SURFACE, mContext))
        throw std::runtime_error("The graphics driver knows no OpenGL ES 3.");
}

void RenderDevice::PrepareDriver() {
    const auto text = [](GLenum what) { return std::string(reinterpret_cast<const char*>(glGetString(what))); };
    ThisDevice().graphicsName = text(GL_RENDERER);
    ThisDevice().graphicsVendor = text(GL_VENDOR);
    ThisDevice().graphicsVersion = text(GL_VERSION);
    // The location of vertex colours, which some meshes lack.
    constexpr GLuint colorPlace = 5;
    // A vertex attribute without an enabled array takes this constant value, so meshes without
    // colours are drawn as if all their vertices were white.
    glVertexAttrib4f(colorPlace, 1, 1, 1, 1);
    GLint count = 0;
    glGetIntegerv(GL_NUM_EXTENSIONS, &count);
    for (GLint i = 0; i < count; ++i) {
        const std::string_view name = reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, GLuint(i)));
        if (name == "GL_EXT_color_buffer_float") mHasFloatTargets = true;
        if (name == "GL_KHR_debug") mHasGroups = true;
        if (name == "GL_EXT_texture_filter_anisotropic")
            glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &mMostAnisotropy);
    }
}

// The interval is remembered only when there is a window. On a screen of 60 Hz, 2 allows at most
// 30 frames a second, and 0 doesn't wait at all.
void RenderDevice::WaitForScreen(int refreshes) {
    if (mWindow && std::exchange(mRefreshes, refreshes) != refreshes) SDL_GL_SetSwapInterval(refreshes);
}

int RenderDevice::Width() const {
    return mScreen->Width();
}
int RenderDevice::Height() const {
    return mScreen->Height();
}

// An unchanged size keeps the texture and its picture. Any other size makes a new texture, so
// whoever holds the shared pointer from before still has the old one, in the old size.
void RenderDevice::Resize(int width, int height) {
    if (mScreen && width == mScreen->Width() && height == mScreen->Height()) return;
    mScreen = std::make_shared<RenderTexture>(width, height, 0, TextureFormat::Rgba8, "Screen");
    ThisDevice().screenWidth = width;
    ThisDevice().screenHeight = height;
}

void RenderDevice::BeginFrame() {
    if (!mWindow) return;
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(mWindow, &width, &height);
    // A drawable size of zero in either direction keeps the last screen, so that no empty texture
    // is made.
    if (width > 0 && height > 0) Resize(width, height);
}

bool RenderDevice::IsVisible() const {
    return !mWindow || !(SDL_GetWindowFlags(mWindow) & SDL_WINDOW_MINIMIZED);
}

// Copies the screen texture pixel for pixel into framebuffer 0, which is the window's, and swaps.
void RenderDevice::Present() {
    // Without a window nothing else makes the driver begin with its commands.
    if (mKind == DeviceKind::Headless) glFlush();
    if (!mWindow) return;
    BindSource(*mScreen);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // Records the binding made just above, which went past Bind. Otherwise the next BindTarget
    // with the earlier target would leave out its call, and draws would land in the window.
    mTarget = 0;
    // The scissor would cut the copy, too.
    if (std::exchange(mHasScissor, false)) glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, Width(), Height(), 0, 0, Width(), Height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
    SDL_GL_SwapWindow(mWindow);
}

void RenderDevice::BindTarget(const Texture* color, const Texture* depth) {
    Bind(GL_DRAW_FRAMEBUFFER, color, depth);
}
void RenderDevice::BindSource(const Texture& color) {
    Bind(GL_READ_FRAMEBUFFER, &color, nullptr);
}

// Keeps one framebuffer for each pair of colour and depth names, with 0 for a missing one. Drawing
// into colour 7 with depth 9 uses the row (7, 9); reading colour 7 alone uses (7, 0), a
// framebuffer of its own.
void RenderDevice::Bind(unsigned place, const Texture* color, const Texture* depth) {
    const std::pair attachments(color ? color->DriverName() : 0, depth ? depth->DriverName() : 0);
    const auto [row, isNew] = mFramebuffers.try_emplace(attachments, 0);
    if (isNew) glGenFramebuffers(1, &row->second);
    // mTarget mirrors the draw binding only, so a read binding is sent every time.
    if (place == GL_READ_FRAMEBUFFER || std::exchange(mTarget, row->second) != row->second)
        glBindFramebuffer(place, row->second);
    // Attachments belong to the framebuffer and stay with it, so they are set and checked only
    // when it is new. An incomplete one is therefore reported once and not at each use.
    if (!isNew) return;
    if (color) glFramebufferTexture2D(place, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, attachments.first, 0);
    if (depth) {
        const bool stencil = depth->Format() == TextureFormat::Depth24Stencil8;
        glFramebufferTexture2D(place, stencil ? GL_DEPTH_STENCIL_ATTACHMENT : GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D,
                               attachments.second, 0);
    }
    if (glCheckFramebufferStatus(place) != GL_FRAMEBUFFER_COMPLETE)
        LogError("The driver cannot draw into a texture of this kind.");
}

// mView and mScissor start at -1, which no result of WholePixels equals because its sizes are at
// least 0; so the first rectangle is always sent.
void RenderDevice::SetArea(const Rect& view, const std::optional<Rect>& scissor) {
    const glm::ivec4 wanted = WholePixels(view);
    if (std::exchange(mView, wanted) != wanted) glViewport(wanted.x, wanted.y, wanted.z, wanted.w);
    const bool cuts = scissor.has_value();
    if (std::exchange(mHasScissor, cuts) != cuts) Switch(GL_SCISSOR_TEST, cuts);
    // The old rectangle stays in mScissor, as it does in the driver, and is still valid for
    // comparison when the scissor comes back.
    if (!cuts) return;
    const glm::ivec4 inside = WholePixels(*scissor);
    if (std::exchange(mScissor, inside) != inside) glScissor(inside.x, inside.y, inside.z, inside.w);
}

// Each unit has separate bindings for flat and cube textures, hence the two arrays. If the texture
// is bound already, the active unit is left as it was, so callers may not count on `unit` being
// selected.
void RenderDevice::BindTexture(int unit, unsigned name, bool isCube) {
    unsigned& bound = (isCube ? mCubes : mTextures)[unit];
    if (bound == name) return;
    SelectUnit(unit);
    bound = name;
    glBindTexture(isCube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D, name);
}

void RenderDevice::BindForUpload(unsigned name, bool isCube) {
    // The last unit, so that a picture may arrive while others are bound for a draw.
    SelectUnit(TextureUnits - 1);
    // This may return without selecting the unit, which is why it is selected beforehand: the
    // upload that follows goes to whatever the active unit has bound.
    BindTexture(TextureUnits - 1, name, isCube);
}

void RenderDevice::SelectUnit(int unit) {
    if (std::exchange(mUnit, unit) != unit) glActiveTexture(GL_TEXTURE0 + GLenum(unit));
}

void RenderDevice::UseProgram(unsigned name) {
    if (std::exchange(mProgram, name) != name) glUseProgram(name);
}

void RenderDevice::BindVertices(unsigned name) {
    if (std::exchange(mVertices, name) != name) glBindVertexArray(name);
}

// The function is looked up once for the whole program. An address alone doesn't prove support, as
// eglGetProcAddress may return one for functions the driver lacks, so the extension must be listed
// too. The -1 says that the name ends with a null character.
void RenderDevice::BeginGroup(const std::string& name) {
    static const auto push = reinterpret_cast<PFNGLPUSHDEBUGGROUPKHRPROC>(eglGetProcAddress("glPushDebugGroupKHR"));
    if (mHasGroups && push) push(GL_DEBUG_SOURCE_APPLICATION_KHR, 0, -1, name.c_str());
}

void RenderDevice::EndGroup() {
    static const auto pop = reinterpret_cast<PFNGLPOPDEBUGGROUPKHRPROC>(eglGetProcAddress("glPopDebugGroupKHR"));
    if (mHasGroups && pop) pop();
}

// Deleting a texture unbinds it in the driver, and its number may be given out again. A stale
// entry would make a new texture of that number seem bound, or find a framebuffer that was made
// for the old one. `name` must not be 0, which stands for a missing attachment in the rows.
void RenderDevice::ForgetTexture(unsigned name) {
    std::replace(std::begin(mTextures), std::end(mTextures), name, 0u);
    std::replace(std::begin(mCubes), std::end(mCubes), name, 0u);
    std::erase_if(mFramebuffers, [this, name](const auto& row) {
        if (row.first.first != name && row.first.second != name) return false;
        // Deleting the bound framebuffer makes the driver fall back to 0, so the mirror follows.
        if (mTarget == row.second) mTarget = 0;
        glDeleteFramebuffers(1, &row.second);
        return true;
    });
    glDeleteTextures(1, &name);
}

void RenderDevice::ForgetVertices(unsigned name) {
    if (mVertices == name) mVertices = 0;
    glDeleteVertexArrays(1, &name);
}

void RenderDevice::ForgetProgram(unsigned name) {
    // Unlike a texture, a program in use is only marked for deletion and lives on until another
    // replaces it, so it is taken out of use first.
    if (mProgram == name) UseProgram(0);
    glDeleteProgram(name);
}

// Sends only what differs from the last state, apart from the first call, which sends everything
// because the driver's initial values need not match those of RenderState. Values are sent even
// while their feature is switched off, so mState stays a full picture of the driver for the next
// comparison.
void RenderDevice::Apply(const RenderState& state) {
    if (mStateKnown && mState == state) return;
    const bool all = !std::exchange(mStateKnown, true);
    const RenderState before = std::exchange(mState, state);
    const auto factors = [](const RenderState& s) {
        return std::tuple(s.source, s.target, s.sourceAlpha, s.targetAlpha);
    };
    // Blending is off only with the default factors and Add together; another operation turns it
    // on even with default factors.
    const auto blends = [&](const RenderState& s) {
        return factors(s) != factors(RenderState()) || s.operation != BlendOperation::Add;
    };
    const auto testsDepth = [](const RenderState& s) {
        // The driver writes no depth while the test is off.
        return s.depthTest != CompareFunction::Disabled || s.depthWrite;
    };
    if (all || blends(before) != blends(state)) Switch(GL_BLEND, blends(state));
    if (all || factors(before) != factors(state))
        glBlendFuncSeparate(FactorNames[int(state.source)], FactorNames[int(state.target)],
                            FactorNames[int(state.sourceAlpha)], FactorNames[int(state.targetAlpha)]);
    if (all || before.operation != state.operation) glBlendEquation(BlendNames[int(state.operation)]);
    if (all || testsDepth(before) != testsDepth(state)) Switch(GL_DEPTH_TEST, testsDepth(state));
    if (all || before.depthTest != state.depthTest) glDepthFunc(CompareNames[int(state.depthTest)]);
    if (all || before.depthWrite != state.depthWrite) glDepthMask(state.depthWrite);
    // Bits 0 to 3 stand for red, green, blue and alpha: a mask of 7 writes the colours and leaves
    // alpha alone. Like the depth mask, this also limits what glClear changes.
    if (all || before.colorMask != state.colorMask)
        glColorMask(state.colorMask & 1, state.colorMask >> 1 & 1, state.colorMask >> 2 & 1, state.colorMask >> 3 & 1);
    if (all || (before.cull == Cull::Off) != (state.cull == Cull::Off)) Switch(GL_CULL_FACE, state.cull != Cull::Off);
    // For Cull::Off this sets GL_BACK, which has no effect while culling is disabled.
    if (all || before.cull != state.cull) glCullFace(state.cull == Cull::Front ? GL_FRONT : GL_BACK);
    // Clockwise triangles face the front here, contrary to OpenGL's own default; an inverted
    // winding swaps that.
    if (all || before.invertedWinding != state.invertedWinding) glFrontFace(state.invertedWinding ? GL_CCW : GL_CW);
    if (all || before.depthSlope != state.depthSlope || before.depthOffset != state.depthOffset) {
        Switch(GL_POLYGON_OFFSET_FILL, state.depthSlope != 0 || state.depthOffset != 0);
        glPolygonOffset(state.depthSlope, state.depthOffset);
    }
    // The stencil state is compared and sent as a whole, so a change of the reference alone
    // repeats all of these calls.
    if (all || before.stencil != state.stencil) {
        const StencilState& stencil = state.stencil;
        Switch(GL_STENCIL_TEST, stencil.enabled);
        glStencilFunc(CompareNames[int(stencil.compare)], stencil.reference, stencil.readMask);
        glStencilOp(StencilNames[int(stencil.fail)], StencilNames[int(stencil.depthFail)],
                    StencilNames[int(stencil.pass)]);
        glStencilMask(stencil.writeMask);
    }
}

// Makes each texture at its first request and keeps it until the device closes; the reference
// stays valid as others are added, since a map doesn't move its entries. Names not listed below
// get the default ByteColor.
const std::shared_ptr<Texture>& RenderDevice::Plain(const std::string& name) {
    auto& texture = mPlain[name];
    if (!texture) {
        ByteColor color;
        if (name == "black") color = {0, 0, 0, 255};
        if (name == "gray") color = {128, 128, 128, 255};
        // The direction straight out of the surface, as normal maps store it: 128 / 255 * 2 - 1 is
        // nearly 0 for x and y, and 255 gives 1 for z.
        if (name == "bump") color = {128, 128, 255, 255};
        const Picture dot(1, 1, color);
        texture = name == "cube" ? std::make_shared<Texture>(std::array{dot, dot, dot, dot, dot, dot})
                                 : std::make_shared<Texture>(dot);
    }
    return texture;
}

// Works before a device is opened and after it has closed, when it gives 640 by 360 from the
// defaults of DeviceOptions.
glm::ivec2 ScreenSize() {
    if (current) return {current->Width(), current->Height()};
    const DeviceOptions usual;
    return {usual.width, usual.height};
}

}  // namespace engine
