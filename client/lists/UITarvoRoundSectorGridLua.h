#pragma once

#include <vector>

#include "client/lists/SnappingGrid.h"
#include "engine/math/Curve.h"

namespace engine {
class UIWidgetBlend;
}

namespace client {

class CirclePoint;
class CircleRota;

/// Cells that fan out on a part of a circle, or stand on a whole ring. Curves reshape their angles, sizes and shifts.
class UITarvoRoundSectorGridLua : public SnappingGrid {
public:
    /// The pointer and the pictures that turn with this grid.
    engine::Ref<client::CirclePoint> CirclePoint;
    std::vector<engine::Ref<CircleRota>> CircleRotaList;

    float radius = 0;
    /// The angle from one entry to the next, in degrees.
    float jiao = 0;
    /// The size of a cell at 90 degrees.
    float minScale = 0;
    /// How far cells slide, in units per degree.
    float posXRef = 0;
    /// The angle of the whole fan, in degrees.
    int MaxAngle = 180;
    /// Cells stay upright.
    bool ZeroRotate = false;

    // Curves over 90 degrees.

    /// Angles go through `animationCurve`.
    bool IsIrregularity = false;
    engine::Curve animationCurve = engine::Curve::Linear(0, 0, 1, 1);
    /// How far a warped cell reaches for its neighbours.
    float IrregularityCoefficient = 0.25f;
    bool IsIrregularOffset = false;
    engine::Curve OffsetCurve = engine::Curve::Linear(0, 0, 1, 1);
    bool IsOpenEdgeBlend = false;
    engine::Curve EdgeBlendCurve = engine::Curve::Linear(0, 0, 1, 1);
    bool IsOpeScaleCurve = false;
    engine::Curve ScaleCurve = engine::Curve::Linear(0, 0, 1, 1);

    // The ring.

    bool IsCircel = false;
    /// The radius of the ring follows a curve over `MaxAngle`.
    bool IsCircelIrregularityradius = false;
    float Irregularityradiu = 100;
    engine::Curve IrregularityradiusCurve = engine::Curve::Linear(0, 0, 1, 1);
    engine::Curve IrregularityradiusScaleCurve = engine::Curve::Linear(0, 0, 1, 1);
    engine::Curve IrregularityradiusXoffetCurve = engine::Curve::Linear(0, 0, 1, 1);

    /// Moves all lists of this kind that glide by themselves.
    static void DoUpdate() { sPump.Run(); }

    /// A plain ring jumps there, one step further than the others.
    void MoveSeeIndex(int index) override;
    /// Brings an entry of a ring to the top.
    void SetCircelDiff(int index);
    void MovePos(float dx, float dy) override;
    /// A finger drags the cell of an entry along an irregular ring.
    void MovePosIndex(float dx, float dy, int index);

    // Places at an angle.

    float GetPosByJiao(float degrees) const;
    float GetPosByJiaoSin(float degrees) const;
    float GetPosByJiaoCos(float degrees) const;
    float GetAnimationCurve(float degrees) const;
    float GetOffsetCurve(float degrees) const;
    /// The place of an entry on the irregular ring, or of a point between two.
    glm::vec3 GetIrregularityradiusPos(float index) const;

protected:
    void OnEnable() override;
    void Init() override;
    void OnCellMade(engine::Node& cell) override;
    float Step() const override { return jiao; }
    std::pair<float, float> Reach() const override {
        const float reach = float(MaxAngle) / 2 + jiao;
        return {reach, reach};
    }
    float SnapTolerance() const override { return 0.1f; }
    void UpdatePosition(int index, GridCell& cell) override;
    GridPump& Pump() const override { return sPump; }

private:
    float AngleOf(float index) const;
    float RingRadius(float place) const;
    void PlaceOnRing(GridCell& cell, float degrees) const;
    void PlaceInFan(int index, GridCell& cell, float degrees) const;
    /// How far a cell of a horizontal fan is pushed out, by its angle and the one that `OffsetCurve` is read at.
    float PushOf(float degrees, float offsetDegrees) const;
    void JoinNeighbours(int index, engine::UIWidgetBlend& warp, float degrees) const;

    static inline GridPump sPump;

    BOOST_DESCRIBE_CLASS(UITarvoRoundSectorGridLua, (SnappingGrid),
                         (CirclePoint, CircleRotaList, radius, jiao, minScale, posXRef, MaxAngle, ZeroRotate,
                          IsIrregularity, animationCurve, IrregularityCoefficient, IsIrregularOffset, OffsetCurve,
                          IsOpenEdgeBlend, EdgeBlendCurve, IsOpeScaleCurve, ScaleCurve, IsCircel,
                          IsCircelIrregularityradius, Irregularityradiu, IrregularityradiusCurve,
                          IrregularityradiusScaleCurve, IrregularityradiusXoffetCurve, SetCircelDiff),
                         (), ())
};

}  // namespace client
