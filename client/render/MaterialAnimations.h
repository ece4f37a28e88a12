#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/render/EffectLife.h"

namespace engine {
class Material;
}  // namespace engine

// Components that animate the materials of effects and scenes, each by its own fields, on the renderer beside it.
namespace client {

/// A texture that scrolls, while any camera sees it.
class UVAnimation : public engine::Component {
public:
    /// Textures a second.
    float SpeedX = 0, SpeedY = 0;

protected:
    void OnFrame() override;
    /// Moves the texture now: the frame that is about to be drawn already shows it.
    void OnBecameVisible() override {
        SetEnabled(true);
        OnFrame();
    }
    void OnBecameInvisible() override { SetEnabled(false); }

private:
    BOOST_DESCRIBE_CLASS(UVAnimation, (Component), (SpeedX, SpeedY), (), ())
};

/// Colour, texture offset and size over a life that begins with each enabling.
class UVColorAnimation : public EffectLife {
public:
    // Over the life, from 0 to 1.
    bool UseUOffsetOverLifetime = false;
    engine::Curve UOffsetOverLifetime;
    bool UseVOffsetOverLifetime = false;
    engine::Curve VOffsetOverLifetime;
    std::string TextureName = "_MainTex";
    std::string ColorName = "_TintColor";
    bool DisableAfterFinished = true;

protected:
    void OnEnable() override;
    void OnFrame() override;
    void Apply(float progress) override;

private:
    glm::vec2 mOffset{0};

    BOOST_DESCRIBE_CLASS(UVColorAnimation, (EffectLife),
                         (UseUOffsetOverLifetime, UOffsetOverLifetime, UseVOffsetOverLifetime, VOffsetOverLifetime,
                          TextureName, ColorName, DisableAfterFinished),
                         (), ())
};

/// Gives a material the clock of the cut-in pictures of fights, as "_mTime".
class TextureUvUpdate : public engine::Component {
public:
    std::shared_ptr<engine::Material> material;

    void SetTime(float time);
    /// Reaches all of them, and those that come later; called by whoever shows the pictures.
    static void SetShowTime(float time);

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    static inline std::vector<engine::Ref<TextureUvUpdate>> sLiving;
    static inline std::optional<float> sShowTime;

    BOOST_DESCRIBE_CLASS(TextureUvUpdate, (Component), (material, SetTime), (), ())
};

/// Shows the pictures of a sheet one after another, from left to right and from the top down. All that share the
/// material show the same one.
class RenderMaterilAnimate : public engine::Component {
public:
    /// How many pictures stand side by side, and how many one above another.
    int ImageRows = 4, ImageCols = 4;
    float fps = 10;

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void ShowNext();

    float mTime = 0;
    int mRow = 0;
    int mCol = -1;

    BOOST_DESCRIBE_CLASS(RenderMaterilAnimate, (Component), (ImageRows, ImageCols, fps), (), ())
};

}  // namespace client
