#pragma once

#include <memory>
#include <string>

#include "engine/object/Component.h"

namespace engine {
class Mesh;
template <class T>
class PropertyList;
}  // namespace engine

namespace client {

struct stCollapseEx;
class CollapseInfoEx;

/// Stands beside a renderer, and shows its mesh with fewer vertices, after the records of its model. Without a record
/// the mesh stays as it is.
class TriangleFixEx : public engine::Component {
public:
    /// The whole mesh; that of the renderer unless a template names another.
    std::shared_ptr<engine::Mesh> mesh;
    std::shared_ptr<CollapseInfoEx> capInfo;
    /// The percentage of the vertices that show. The record and the quality of the picture choose it at first; later
    /// changes show within `iHold` frames.
    int MiddlePersent = 100;
    int iHold = 30;
    /// Shows the reduced mesh from its start on.
    bool isInFight = false;

    /// Finds mesh, record and percentage. What is missing is looked for again at the next call.
    void init();
    void setInFight() { isInFight = true; }
    /// Shows the reduced mesh, which is built once.
    void setMiddleMesh();
    /// Shows the whole mesh again.
    void setOgriMesh();
    /// Shows that percentage, or the least that the record allows: at most four fifths of what was measured leave.
    void ChangePersent(int persent);
    /// Makes what is shown the reduced mesh of this renderer, and its percentage that of all who share the record.
    void SaveMeshMiddle();

    // These only log when no mesh shows: the largest and the smallest one are not kept.

    void SaveMeshMax() const;
    void SaveMeshMin() const;

    const std::shared_ptr<engine::Mesh>& ShownMesh() const { return fixMesh; }

    // Of the whole mesh, and of the one that shows.

    int oriVertexCount() const;
    int oriTriangleCount() const;
    /// How many vertices were asked for; those of no triangle leave, too.
    int FixEndVertexCout() const { return mWanted; }
    int FixEndTriangleCout() const;
    static void DescribeProperties(engine::PropertyList<TriangleFixEx>& list);

    // For authors.

    /// "Collapse/NAMECap.asset", or null.
    static std::shared_ptr<CollapseInfoEx> GetCapInfo(const std::string& nn);
    /// Adds this component to all parts of a model that have a record, in the file of the model or in those of its
    /// parts.
    static void AddComToTemplate(engine::Ref<engine::Node> obj);
    /// False when there is no record of that mesh.
    static bool AddMeshTriangleFixCom(const std::shared_ptr<CollapseInfoEx>& tt, engine::Ref<engine::Node> mobj,
                                      const std::shared_ptr<engine::Mesh>& mesh);

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void setMesh();
    static void GetDependentCapInfo(const engine::Node& obj);
    static std::shared_ptr<CollapseInfoEx> GetMeshDependentCapInfo(const std::string& meshName);

    std::shared_ptr<engine::Mesh> middleMesh, fixMesh;
    /// The record of this mesh in `capInfo`; null until `init` has found it.
    std::shared_ptr<stCollapseEx> collapse;
    int OldMiddlePer = 100;
    int mWanted = 0;
    int iTmp = 0;

    BOOST_DESCRIBE_CLASS(TriangleFixEx, (Component),
                         (mesh, capInfo, MiddlePersent, iHold, isInFight, setInFight, setMiddleMesh, setOgriMesh,
                          ChangePersent, SaveMeshMiddle, SaveMeshMax, SaveMeshMin),
                         (), ())
};

}  // namespace client
