#pragma once

#include "client/lists/SnappingGrid.h"

namespace client {

/// Base of the drums: entries on a circle that is seen from its side, one step apart, with the one at rest in front.
/// A vertical one with the layout `Bottom`, or a horizontal one, is a plain line instead.
class DrumGrid : public SnappingGrid {
public:
    float radius = 0;
    /// The angle from one entry to the next, in degrees.
    float jiao = 0;

    void SeeIndex(int index) override;
    void Press(bool pressed) override;
    void SetDiff(float newDiff, bool byLogic) override;

protected:
    void Init() override;
    float Step() const override { return jiao; }
    std::pair<float, float> Reach() const override { return {jiao + 90, 90}; }
    float GetLogicDiff() const override;
    bool IsDrum() const { return movement == TarvoMovement::Vertical && layout == TarvoLayout::Top; }
    /// Where an entry comes to rest.
    float RestOf(int index) const;
    void UpdatePosition(int index, GridCell& cell) override;
    /// An entry of the drum, so many degrees from the front.
    virtual void Turn(GridCell& cell, float degrees) = 0;
    /// The turn since the press.
    float ReleaseSpeed() const override { return diff - lastPos; }
    /// Rests at the next entry in the direction of the fling.
    float RestFor(float speed) const override;

private:
    float lastPos = 0;

    BOOST_DESCRIBE_CLASS(DrumGrid, (SnappingGrid), (radius, jiao), (), ())
};

}  // namespace client
