#pragma once

#include "client/lists/DrumGrid.h"

namespace client {

/// A drum whose cells shrink, slide aside and sink behind one another as they turn away.
class UITarvoRoundScaleGridLua : public DrumGrid {
public:
    /// The size of a cell at 90 degrees.
    float minScale = 0;
    /// How far cells slide, in units per degree.
    float posXRef = 0;
    /// Texts fade.
    bool SetATextAlpha = false;
    /// With SetATextAlpha: cells that have a UITarvoDragRoundScaleGridListLua turn this drum too.
    engine::Ref<UITarvoRoundScaleGridLua> OtherGrid;

    /// Moves all lists of this kind that glide by themselves.
    static void DoUpdate() { sPump.Run(); }

    void MoveSeeIndex(int index) override;
    /// Tells the scripts the index itself.
    void IndexChange(int index) override;
    void MovePos(float dx, float dy) override;

protected:
    void OnCellMade(engine::Node& cell) override;
    void Turn(GridCell& cell, float degrees) override;
    GridPump& Pump() const override { return sPump; }

private:
    static inline GridPump sPump;

    BOOST_DESCRIBE_CLASS(UITarvoRoundScaleGridLua, (DrumGrid), (minScale, posXRef, SetATextAlpha, OtherGrid), (), ())
};

}  // namespace client
