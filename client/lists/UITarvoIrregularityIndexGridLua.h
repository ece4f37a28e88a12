#pragma once

#include "client/lists/SnappingGrid.h"
#include "engine/math/Curve.h"

namespace engine {
class Widget;
}

namespace client {

/// A list that rests with one entry at the start of the view. The size of each cell follows from its place there, so
/// that the chosen one can be large among small ones.
class UITarvoIrregularityIndexGridLua : public SnappingGrid {
public:
    /// Shifts cells sideways by the curve at their place in the view, times `offset`.
    bool ConduplicateLine = false;
    engine::Curve animationCurve = engine::Curve::Linear(0, 0, 1, 1);
    int offset = 100;
    /// The size of a cell by its place in the view.
    engine::Curve ScaleCurve = engine::Curve::Linear(0, 0, 1, 1);
    /// Cells beyond those that fill the view.
    int HideLineCount = 2;

    /// Moves all lists of this kind that glide by themselves.
    static void DoUpdate() { sPump.Run(); }

    void MovePos(float dx, float dy) override;
    /// A snap waits while the data root is hidden.
    void UpdateAnimation() override;

protected:
    void Init() override;
    void OnCellMade(engine::Node& cell) override;
    void OnCellsReady() override;
    void UpdatePosition(int index, GridCell& cell) override;
    float Step() const override { return IsVertical() ? cellHeight : cellWidth; }
    std::pair<float, float> Reach() const override { return {maxlenth, maxlenth}; }
    GridPump& Pump() const override { return sPump; }

private:
    bool IsVertical() const { return movement == TarvoMovement::Vertical; }
    /// How much room the entries before one take.
    double RoomBefore(int index, float length) const;

    static inline GridPump sPump;
    engine::Ref<engine::Widget> gridWidget;
    /// The length of the view along the movement.
    float maxlenth = 0;

    BOOST_DESCRIBE_CLASS(UITarvoIrregularityIndexGridLua, (SnappingGrid),
                         (ConduplicateLine, animationCurve, offset, ScaleCurve, HideLineCount), (), ())
};

}  // namespace client
