#pragma once

#include "client/lists/DrumGrid.h"

namespace client {

/// A drum whose cells turn away from the viewer and fade.
class UITarvoRoundGridLua : public DrumGrid {
public:
    /// Moves all lists of this kind that glide by themselves.
    static void DoUpdate() { sPump.Run(); }

    /// Also tells the scripts, before it turns.
    void SeeIndex(int index) override;
    /// Tells the entry at every rest, even when it is the same as before.
    void IndexChange(int index) override;
    void MovePos(float dx, float dy) override;

protected:
    void OnCellMade(engine::Node& cell) override;
    void Turn(GridCell& cell, float degrees) override;
    GridMotion::Way SnapWay() const override { return {.share = 0.15f, .end = 3}; }
    GridPump& Pump() const override { return sPump; }

private:
    static inline GridPump sPump;
    /// The index that the scripts are being told just now. Many answer by turning the drum there.
    int mTelling = -1;

    BOOST_DESCRIBE_CLASS(UITarvoRoundGridLua, (DrumGrid), (), (), ())
};

}  // namespace client
