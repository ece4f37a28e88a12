#pragma once

#include <boost/describe/class.hpp>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Asset.h"

namespace engine {
class Mesh;
class Template;
struct MeshData;
}  // namespace engine

namespace client {

/// How the vertices of one mesh leave it.
struct stCollapseEx {
    std::string meshName;
    int nIndex = 0;
    /// The percentage of the vertices that players of middle quality see; 100 while none is chosen.
    int midPer = 100;
    /// How many vertices were measured; -1 in a record that nobody has filled.
    int iMax = -1;
    /// For each vertex its rank: the first to leave has the highest one. A mesh of so many vertices has those of lower
    /// rank.
    std::vector<int> vertexFixedNum;
    /// The vertex into which each goes, -1 for none.
    std::vector<int> vertexCollapse;

    /// Whether the record can be used with this mesh: the sizes fit, and no vertex goes round in a circle.
    bool Fits(const engine::MeshData& mesh) const;

    BOOST_DESCRIBE_CLASS(stCollapseEx, (), (meshName, nIndex, midPer, iMax, vertexFixedNum, vertexCollapse), (), ())
};

/// The records of a model. Everybody who shows the model shares them.
class CollapseInfoEx : public engine::DataRecord {
public:
    std::vector<stCollapseEx> fpx;

    // For authors.

    /// Makes the records of a model, with a log line for each mesh. False when it has none that is worth one.
    bool GenerateCollapseTriangleEx(const engine::Template& obj);
    /// All skinned meshes.
    static std::vector<std::shared_ptr<engine::Mesh>> getMeshs(const engine::Template& obj);
    /// The meshes worth a record: large and skinned, but no faces.
    static std::vector<std::shared_ptr<engine::Mesh>> getMeshsEx(const engine::Template& obj);
    std::string Write() const;

private:
    BOOST_DESCRIBE_CLASS(CollapseInfoEx, (DataRecord), (fpx), (), ())
};

/// The mesh with so many vertices at most: all others go where the record says, and triangles that lose a corner by
/// that are gone. Vertex colours stay behind.
engine::MeshData ConsolidateMesh(const engine::MeshData& mesh, const stCollapseEx& record, int vertices);

}  // namespace client
