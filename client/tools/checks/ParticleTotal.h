#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace client {

/// Counts in every frame the particles that live below the roots of the game, for whoever looks at it in the inspector.
class ParticleTotal : public engine::Component {
public:
    int TotalCount = 0;
    /// A line for each root: its text with the number behind it.
    std::vector<std::string> OutPut;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    /// The text of each root's line; empty where the dictionary lacks it.
    std::vector<std::string> mTexts;

    BOOST_DESCRIBE_CLASS(ParticleTotal, (Component), (TotalCount, OutPut), (), ())
};

/// Does nothing; templates may still have it.
class ParticleCount : public engine::Component {
private:
    BOOST_DESCRIBE_CLASS(ParticleCount, (Component), (), (), ())
};

}  // namespace client
