#pragma once

#include "engine/widget/Widget.h"

namespace engine {

/// A widget that shows a picture, or a part of it.
class WidgetBasicSprite : public Widget {
public:
    enum class Type { Simple, Sliced, Tiled, Filled };
    enum class FillDirection { Horizontal, Vertical, Radial90, Radial180, Radial360 };
    enum class Flip { Nothing, Horizontally, Vertically, Both };
    BOOST_DESCRIBE_NESTED_ENUM(Type, Simple, Sliced, Tiled, Filled)
    BOOST_DESCRIBE_NESTED_ENUM(FillDirection, Horizontal, Vertical, Radial90, Radial180, Radial360)
    BOOST_DESCRIBE_NESTED_ENUM(Flip, Nothing, Horizontally, Vertically, Both)

    Type GetType() const { return mType; }
    void SetType(Type type) { Change(mType, type); }
    FillDirection GetFillDirection() const { return mFillDirection; }
    void SetFillDirection(FillDirection direction) { Change(mFillDirection, direction); }
    float FillAmount() const { return mFillAmount; }
    /// Clamped to 0..1.
    void SetFillAmount(float amount) { Change(mFillAmount, Clamp01(amount)); }
    /// Whether it is filled from the other end.
    bool Invert() const { return mInvert; }
    void SetInvert(bool invert) { Change(mInvert, invert); }
    Flip GetFlip() const { return mFlip; }
    void SetFlip(Flip flip) { Change(mFlip, flip); }
    /// The part of the widget that the picture fills: left, bottom, right and top in 0..1.
    const glm::vec4& DrawRegion() const { return mDrawRegion; }
    void SetDrawRegion(glm::vec4 region) { Change(mDrawRegion, region); }

    static void DescribeProperties(PropertyList<WidgetBasicSprite>& list);

protected:
    /// A part of the texture, in pixels from its top left.
    struct Picture {
        Rect place;
        /// Left, bottom, right, top; in UI units.
        glm::vec4 border{0};
        /// In parts of the whole picture with its padding.
        glm::vec4 padding{0};
        glm::vec2 textureSize{1};
        float unitsPerPixel = 1;
    };
    /// False when there is nothing to show.
    virtual bool FindPicture(Picture& picture) const = 0;
    void OnFill(WidgetGeometry& geometry, Color color) override;

    template <class T>
    void Change(T& field, T value) {
        if (field == value) return;
        field = std::move(value);
        MarkAsChanged();
    }

private:
    struct Area;
    void FillSliced(WidgetGeometry& geometry, const Area& area, const Picture& picture) const;
    void FillTiled(WidgetGeometry& geometry, const Area& area, const Picture& picture) const;
    void FillPart(WidgetGeometry& geometry, const Area& area) const;

    Type mType = Type::Simple;
    FillDirection mFillDirection = FillDirection::Radial360;
    float mFillAmount = 1;
    bool mInvert = false;
    Flip mFlip = Flip::Nothing;
    glm::vec4 mDrawRegion{0, 0, 1, 1};

    BOOST_DESCRIBE_CLASS(WidgetBasicSprite, (Widget), (), (),
                         (mType, mFillDirection, mFillAmount, mInvert, mFlip, mDrawRegion))
};

}  // namespace engine
