/*
 * Swaps the mesh of a node's renderer for one with fewer vertices, built from a collapse record
 * that carries the mesh's name. The record is found once and kept; from then on a percentage
 * becomes a vertex count, the count a new mesh, and that mesh is written into the renderer, while
 * the whole one is kept for going back. A changed percentage is noticed by comparing it now and
 * then with the last one handled. The static functions at the end attach the component to a
 * model's skinned parts.
 */
#include "client/world/TriangleFixEx.h"

#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/resources/LoadTicket.h"
#include "client/world/CollapseInfoEx.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace client {
namespace {

bool HasInside(const std::string& name, std::string_view part) {
    return name.find(part, 1) != std::string::npos;
}

/// The percentage of a mesh for which nobody has chosen one: faces stay whole, and bodies nearly so.
int UsualPercentage(const std::string& name) {
    if (HasInside(name, "_Face")) return 100;
    return HasInside(name, "_Body") ? 95 : 90;
}

int TrianglesOf(const std::shared_ptr<engine::Mesh>& mesh) {
    return mesh ? static_cast<int>(mesh->Data().indices.size() / 3) : 0;
}

/// The mesh of either kind of renderer; null without one.
std::shared_ptr<engine::Mesh>* MeshOf(const engine::Node& node) {
    if (const auto skinned = node.Get<engine::SkinnedMeshRenderer>()) return &skinned->mesh;
    if (const auto plain = node.Get<engine::MeshRenderer>()) return &plain->mesh;
    return nullptr;
}

}  // namespace

void TriangleFixEx::OnStart() {
    if (!collapse) init();
    if (isInFight) setMiddleMesh();
}

void TriangleFixEx::init() {
    if (!mesh)
        if (const auto* shown = MeshOf(GetNode())) mesh = *shown;
    if (!mesh || !capInfo || capInfo->fpx.empty()) return;
    const std::string& name = mesh->AssetName();
    for (stCollapseEx& record : capInfo->fpx) {
        if (record.meshName != name || !record.Fits(mesh->Data())) continue;
        // This pointer shares ownership of the whole capInfo while it points at one record, so the
        // record outlives a change of capInfo; fpx itself must not be resized meanwhile.
        collapse = {capInfo, &record};
        break;
    }
    if (!collapse) return engine::LogError(name + " no mesh collapse info!!! ");
    const int level = GameSetting::Instance ? GameSetting::RenderLevel() : 0;
    // A stored 100 counts as no choice, so the name decides, whatever the level. A stored 80 gives
    // 100 at level 0 and 80 at the others; without settings the level is 0.
    if (collapse->midPer == 100)
        MiddlePersent = UsualPercentage(name);
    else
        MiddlePersent = level == 0 ? 100 : collapse->midPer;
    // Starting out equal keeps OnFrame from building a mesh that nobody asked for.
    OldMiddlePer = MiddlePersent;
    mWanted = oriVertexCount();
    fixMesh = mesh;
}

void TriangleFixEx::OnFrame() {
    if (!collapse || ++iTmp < iHold) return;
    iTmp = 0;
    if (MiddlePersent == OldMiddlePer) return;
    OldMiddlePer = MiddlePersent;
    ChangePersent(MiddlePersent);
    SaveMeshMiddle();
}

void TriangleFixEx::setMiddleMesh() {
    if (!collapse) init();
    if (!collapse || MiddlePersent == 100) return;
    if (!middleMesh) {
        ChangePersent(MiddlePersent);
        // ChangePersent may have raised the percentage and dropped middleMesh, so the result is
        // taken only afterwards.
        middleMesh = fixMesh;
    } else if (fixMesh != middleMesh) {
        fixMesh = middleMesh;
        setMesh();
    }
}

void TriangleFixEx::setOgriMesh() {
    if (!collapse) init();
    if (!mesh) return;
    fixMesh = mesh;
    setMesh();
}

void TriangleFixEx::ChangePersent(int persent) {
    if (!collapse) return;
    const std::int64_t count = oriVertexCount();
    std::int64_t wanted = persent * count / 100;
    // With 24 vertices and an iMax of 12, at most 12 * 8 / 10 = 9 may leave, so least is 15.
    // Asking for 50 percent gives 12, which is raised to 15 and stored as 1500 / 24 = 62 percent.
    // An iMax of -1 sets no limit.
    if (collapse->iMax != -1) {
        const std::int64_t least = count - collapse->iMax * std::int64_t(8) / 10;
        if (wanted < least) {
            wanted = least;
            // Setting all three together keeps OnFrame from taking the correction for a new
            // request.
            MiddlePersent = OldMiddlePer = collapse->midPer = static_cast<int>(least * 100 / count);
            // The mesh was built for another percentage.
            middleMesh = nullptr;
        }
    }
    mWanted = static_cast<int>(wanted);
    // Fewer than three vertices make no triangle, and a full count needs no copy; both show the
    // whole mesh.
    if (wanted > 2 && wanted < count) {
        fixMesh = std::make_shared<engine::Mesh>(ConsolidateMesh(mesh->Data(), *collapse, mWanted));
        // Records are found by this name, so the reduced mesh has to carry it as well.
        fixMesh->SetAssetName(mesh->AssetName());
    } else {
        fixMesh = mesh;
    }
    setMesh();
}

void TriangleFixEx::setMesh() {
    if (auto* shown = MeshOf(GetNode())) *shown = fixMesh;
}

void TriangleFixEx::SaveMeshMiddle() {
    if (!fixMesh) return engine::LogInfo("mesh err");
    if (!collapse || collapse->midPer == MiddlePersent) return;
    collapse->midPer = MiddlePersent;
    middleMesh = fixMesh;
}

void TriangleFixEx::SaveMeshMax() const {
    if (!fixMesh) engine::LogInfo("mesh err");
}
void TriangleFixEx::SaveMeshMin() const {
    if (!fixMesh) engine::LogInfo("mesh err");
}

int TriangleFixEx::oriVertexCount() const {
    return mesh ? static_cast<int>(mesh->Data().positions.size()) : 0;
}
int TriangleFixEx::oriTriangleCount() const {
    return TrianglesOf(mesh);
}
int TriangleFixEx::FixEndTriangleCout() const {
    return TrianglesOf(fixMesh);
}

void TriangleFixEx::DescribeProperties(engine::PropertyList<TriangleFixEx>& list) {
    list.Add<&TriangleFixEx::oriVertexCount>("oriVertexCount").isDrawn = true;
    list.Add<&TriangleFixEx::oriTriangleCount>("oriTriangleCount").isDrawn = true;
    list.Add<&TriangleFixEx::FixEndVertexCout>("FixEndVertexCout").isDrawn = true;
    list.Add<&TriangleFixEx::FixEndTriangleCout>("FixEndTriangleCout").isDrawn = true;
}

// For authors.

std::shared_ptr<CollapseInfoEx> TriangleFixEx::GetCapInfo(const std::string& nn) {
    std::shared_ptr<CollapseInfoEx> info;
    // The callback fills a local by reference, so it has to run before Now returns. A missing
    // asset gives null without a message here.
    LoadTicket::Now("Collapse/" + nn + "Cap.asset", [&](const std::shared_ptr<engine::Asset>& asset) {
        info = std::dynamic_pointer_cast<CollapseInfoEx>(asset);
        if (asset && !info) Logger::Error("{0} holds no collapse records", asset->AssetName());
    });
    return info;
}

void TriangleFixEx::AddComToTemplate(engine::Ref<engine::Node> obj) {
    if (!obj) return;
    const std::string& name = obj->Name();
    // Without "(Clone)" rfind gives npos and substr keeps the whole name; "Hero(Clone)" becomes
    // "Hero".
    const auto info = GetCapInfo(name.substr(0, name.rfind("(Clone)")));
    if (!info) return GetDependentCapInfo(*obj);
    for (const auto& renderer : obj->GetAllBelow<engine::SkinnedMeshRenderer>(engine::Search::All))
        AddMeshTriangleFixCom(info, renderer->GetNode(), renderer->mesh);
}

void TriangleFixEx::GetDependentCapInfo(const engine::Node& obj) {
    std::shared_ptr<CollapseInfoEx> info;
    for (const auto& renderer : obj.GetAllBelow<engine::SkinnedMeshRenderer>(engine::Search::All)) {
        if (!info) info = GetMeshDependentCapInfo(renderer->GetNode().Name());
        if (!info) return;
        AddMeshTriangleFixCom(info, renderer->GetNode(), renderer->mesh);
    }
}

std::shared_ptr<CollapseInfoEx> TriangleFixEx::GetMeshDependentCapInfo(const std::string& meshName) {
    // "Hero_Body_1" asks for "Hero". A name that begins with the part is not cut there, as nothing
    // would be left.
    for (const char* part : {"_Body", "_Hair", "_Face"})
        if (const auto found = meshName.rfind(part); found != std::string::npos && found > 0)
            return GetCapInfo(meshName.substr(0, found));
    return GetCapInfo(meshName);
}

bool TriangleFixEx::AddMeshTriangleFixCom(const std::shared_ptr<CollapseInfoEx>& tt, engine::Ref<engine::Node> mobj,
                                          const std::shared_ptr<engine::Mesh>& mesh) {
    if (!mesh) return false;
    // A component that is already there keeps its own capInfo, and counts as success without a
    // look at the records.
    if (const auto there = mobj->Get<TriangleFixEx>()) {
        if (!there->capInfo) there->capInfo = tt;
        return true;
    }
    const auto isOfMesh = [&](const stCollapseEx& record) { return record.meshName == mesh->AssetName(); };
    // Only the name is compared here; whether the record fits the mesh data is tested in init.
    if (!tt || std::ranges::none_of(tt->fpx, isOfMesh)) return false;
    mobj->Add<TriangleFixEx>()->capInfo = tt;
    return true;
}

}  // namespace client
