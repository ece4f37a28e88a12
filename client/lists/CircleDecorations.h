#pragma once

#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Types.h"

namespace engine {
class Mesh;
class Node;
}  // namespace engine

namespace client {

class UITarvoRoundSectorGridLua;

/// A pointer that shows one entry of a ring. The grid makes itself known to it.
class CirclePoint : public engine::Component {
public:
    engine::Ref<UITarvoRoundSectorGridLua> Grid;
    int TargetPoint = 0;

    void SetPointIndex(int index) { TargetPoint = index; }

protected:
    void OnFrame() override;

private:
    /// The entry that shows, and the turn of the ring that was followed.
    int PointIndex = 0;
    float PointDiff = 0;

    BOOST_DESCRIBE_CLASS(CirclePoint, (Component), (Grid, TargetPoint, SetPointIndex), (), ())
};

/// A picture that turns with a ring.
class CircleRota : public engine::Component {
public:
    engine::Ref<UITarvoRoundSectorGridLua> Grid;
    /// Degrees for each degree of the grid.
    float Rate = 0.75f;

protected:
    void OnFrame() override;

private:
    BOOST_DESCRIBE_CLASS(CircleRota, (Component), (Grid, Rate), (), ())
};

/// Fills the places of a ring before its first and behind its last entry.
class CircleEmpty : public engine::Component {
public:
    engine::Ref<UITarvoRoundSectorGridLua> Grid;
    std::vector<engine::Ref<engine::Node>> Begins, Ends;

protected:
    void OnFrame() override;

private:
    void Place(engine::Node& filler, float degrees) const;

    BOOST_DESCRIBE_CLASS(CircleEmpty, (Component), (Grid, Begins, Ends), (), ())
};

/// A flat disc that fills like the face of a clock. It is drawn by the MeshRenderer beside it, from the first change
/// on.
class CircleMaker : public engine::Component {
public:
    CircleMaker();

    bool IsInvert = false;
    engine::Color Color;
    float Radius = 1;

    /// The part that is filled, from 0 to 1.
    float FillAmount() const { return mFillAmount; }
    void SetFillAmount(float amount);
    void UpdateMesh();

    static void DescribeProperties(engine::PropertyList<CircleMaker>& list) {
        list.Add<&CircleMaker::FillAmount, &CircleMaker::SetFillAmount>("FillAmount");
    }

protected:
    void OnCreate() override;
    void OnEdited() override { UpdateMesh(); }

private:
    float mFillAmount = 1;
    std::shared_ptr<engine::Mesh> mMesh;

    BOOST_DESCRIBE_CLASS(CircleMaker, (Component), (IsInvert, Color, Radius, UpdateMesh), (), (mFillAmount))
};

}  // namespace client
