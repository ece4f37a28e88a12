#pragma once

#include <vector>

#include "client/render/EFMirror.h"
#include "engine/object/World.h"

// Components that scenes name. All but Shadow do nothing.
namespace client {

/// Keeps its node when other scenes come.
class Shadow : public engine::Component {
protected:
    void OnCreate() override { engine::World::Current().KeepThroughLoads(GetNode()); }

private:
    BOOST_DESCRIBE_CLASS(Shadow, (Component), (), (), ())
};

class GameQualityScene : public engine::Component {
    BOOST_DESCRIBE_CLASS(GameQualityScene, (Component), (), (), ())
};

class CombineMesh : public engine::Component {
    BOOST_DESCRIBE_CLASS(CombineMesh, (Component), (), (), ())
};

class MirrorWater : public MirrorSettings {
public:
    std::vector<engine::Ref<engine::Node>> ReflectiveRenderers;
    std::vector<int> m_ReflectiveRendersLayers;

private:
    BOOST_DESCRIBE_CLASS(MirrorWater, (MirrorSettings), (ReflectiveRenderers, m_ReflectiveRendersLayers), (), ())
};

}  // namespace client
