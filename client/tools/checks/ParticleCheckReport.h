#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/object/Component.h"

namespace engine {
class Node;
class ParticleSystem;
}  // namespace engine

namespace client {

/// The cost of one effect in 60 fixed steps: its most crowded step, and all steps together.
struct ParticleRecord {
    std::string strName;
    int nMaxVerCount = 0, nTotalVerCount = 0;
    int nMaxParCount = 0, nTotalParCount = 0;

    BOOST_DESCRIBE_CLASS(ParticleRecord, (), (strName, nMaxVerCount, nTotalVerCount, nMaxParCount, nTotalParCount), (),
                         ())
};

/// Measures effects, one after the other, and writes "EffectReport.txt" into the application's folder when none is
/// left. It measures whatever plays below its own node: somebody fills the list and puts the effects there, such as an
/// EffectQueue.
class ParticleCheckReport : public engine::Component {
public:
    /// The steps in which each effect is measured.
    static constexpr int Steps = 60;

    /// The files that are still to be measured.
    std::vector<std::string> psFileList;
    /// The effect that plays now; it goes before the next one comes.
    engine::Ref<engine::Node> goPs;
    /// The measurement of `EffectName` begins: whoever shows it does so now.
    engine::Signal<> onNextEffect;

    std::vector<ParticleRecord> ParticleRecordList;
    std::string EffectName;
    /// How many steps of it are measured.
    int CurrentFrameCnt = 0;
    // The costs of the present effect.
    int curMaxParCount = 0, curMaxVerCount = 0;
    int curTotalParCount = 0, curTotalVerCount = 0;

    // The state of the last step.

    std::vector<engine::Ref<engine::ParticleSystem>> m_ParticleSystems;
    int m_ParticleCount = 0;

protected:
    void OnStart() override;
    void OnFixed() override;
    void OnGui() override;

private:
    void FinishEffect();
    void BeginEffect();
    void Measure();
    void Save();

    std::optional<ParticleRecord> curParticleRecord;
    std::optional<std::string> mFilesLeftText, mEffectText;

    BOOST_DESCRIBE_CLASS(ParticleCheckReport, (Component),
                         (psFileList, goPs, ParticleRecordList, EffectName, CurrentFrameCnt, curMaxParCount,
                          curMaxVerCount, curTotalParCount, curTotalVerCount, m_ParticleSystems, m_ParticleCount),
                         (), ())
};

}  // namespace client
