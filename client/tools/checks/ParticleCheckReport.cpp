/*
 * Runs a cycle in the fixed steps. When no effect is under way or 60 steps are done, the finished
 * effect is stored and the next one is taken from the list; each step then measures what is below
 * this node. Once the list is empty, the collected records are written as a tab-separated file.
 */
#include "client/tools/checks/ParticleCheckReport.h"

#include <algorithm>

#include "client/core/TTF.h"
#include "client/tables/TableHelper.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/gui/Controls.h"
#include "engine/object/World.h"
#include "engine/render/Mesh.h"
#include "engine/render/ParticleSystem.h"

namespace client {
namespace {

constexpr int FilesLeftText = 671300, EffectText = 671301;

/// The path of a file from the parent of the application's folder on.
std::string NameInProject(const std::string& file) {
    const std::string name = TTF::PathFormat(file);
    // The slash at the end makes only whole folder names match: with the application in
    // "/work/game", "/work/game/a" becomes "game/a", while "/work2/a" stays whole.
    const std::string project = engine::AppFolders().application.parent_path().generic_string() + "/";
    return name.starts_with(project) ? name.substr(project.size()) : name;
}

/// Draws a line in the middle: panels begin at the edges.
void ShowLine(const std::optional<std::string>& text, std::initializer_list<engine::FormatArgument> values) {
    if (!text) return;
    const engine::gui::Row row;
    engine::gui::FlexibleSpace();
    engine::gui::Label(engine::Format(*text, values));
    engine::gui::FlexibleSpace();
}

}  // namespace

void ParticleCheckReport::OnStart() {
    // Once: each look-up of a text that is missing is a line in the log.
    mFilesLeftText = TTF::getLocalText(FilesLeftText);
    mEffectText = TTF::getLocalText(EffectText);
}

void ParticleCheckReport::OnFixed() {
    // The counter keeps its value while the list is empty, so each step comes back here and files
    // added later still get their turn.
    if (CurrentFrameCnt == 0 || CurrentFrameCnt == Steps) {
        FinishEffect();
        if (psFileList.empty()) return Save();
        BeginEffect();
    }
    Measure();
    ++CurrentFrameCnt;
}

void ParticleCheckReport::FinishEffect() {
    if (goPs) engine::Destroy(goPs);
    if (!curParticleRecord) return;
    curParticleRecord->nMaxParCount = curMaxParCount;
    curParticleRecord->nMaxVerCount = curMaxVerCount;
    curParticleRecord->nTotalParCount = curTotalParCount;
    curParticleRecord->nTotalVerCount = curTotalVerCount;
    // The exchange empties the present record, so further calls with an empty list do not store it
    // again.
    ParticleRecordList.push_back(*std::exchange(curParticleRecord, std::nullopt));
}

void ParticleCheckReport::BeginEffect() {
    CurrentFrameCnt = curMaxParCount = curMaxVerCount = curTotalParCount = curTotalVerCount = 0;
    EffectName = psFileList.front();
    psFileList.erase(psFileList.begin());
    curParticleRecord.emplace().strName = NameInProject(EffectName);
    // Comes after EffectName is set, because listeners find the effect by it, and before the first
    // measurement of the effect.
    onNextEffect();
}

void ParticleCheckReport::Measure() {
    m_ParticleSystems = GetNode().GetAllBelow<engine::ParticleSystem>();
    m_ParticleCount = 0;
    for (const auto system : m_ParticleSystems) {
        // The maximum is that of a single system, the total that of all systems in all steps: two
        // systems with a steady 30 and 50 particles give 50 and 4800 after 60 steps.
        curMaxParCount = std::max(curMaxParCount, system->ParticleCount());
        m_ParticleCount += system->ParticleCount();
    }
    curTotalParCount += m_ParticleCount;
    for (const auto system : GetNode().GetAllBelow<engine::ParticleSystem>(engine::Search::All)) {
        // Without particles it is not drawn, and keeps the mesh of the last time.
        if (system->ParticleCount() == 0) continue;
        const int vertices = static_cast<int>(system->ShownMesh()->Data().positions.size());
        curMaxVerCount = std::max(curMaxVerCount, vertices);
        curTotalVerCount += vertices;
    }
}

void ParticleCheckReport::Save() {
    // A failure to write is logged once, not in every step.
    const auto records = std::exchange(ParticleRecordList, {});
    // Save runs in every step while the list is empty; without this return the finished report
    // would be replaced by a bare heading.
    if (records.empty()) return;
    // The text begins with a byte order mark, by which spreadsheet programs recognise UTF-8. The
    // columns must keep the order of the values below: total before maximum, particles before
    // vertices.
    std::string text = "\uFEFF文件\t粒子累计数量\t最大粒子数量\t顶点累计数量\t顶点最大数量\n";
    for (const ParticleRecord& record : records)
        text += engine::Format("{0}\t{1}\t{2}\t{3}\t{4}\n", {record.strName, record.nTotalParCount, record.nMaxParCount,
                                                             record.nTotalVerCount, record.nMaxVerCount});
    engine::OutputFile(engine::AppFolders().application / "EffectReport.txt", engine::OutputFile::Content::Dropped)
        .Write(text);
}

void ParticleCheckReport::OnGui() {
    const engine::gui::Ground ground(*this);
    // The effect that plays now has already left the list and is not counted.
    ShowLine(mFilesLeftText, {psFileList.size()});
    ShowLine(mEffectText, {EffectName, m_ParticleCount});
}

}  // namespace client
