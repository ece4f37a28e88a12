#pragma once

#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {

class Material;
class Texture;

/// Light from afar, such as the sun's, that shines along the +z of its node. The first one that is on counts. A world
/// without any has a usual light; where all are off it is dark but for the ambient light.
class Light : public Component {
public:
    /// May be brighter than 1.
    Color color{0.8f, 0.8f, 0.75f, 1};

    /// Before each camera.
    static void TellShaders();

protected:
    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(Light, (Component), (color), (), ())
};

/// The light maps of a scene, which its renderers name by their lightMapIndex.
class LightMaps : public Component {
public:
    std::vector<std::shared_ptr<Texture>> maps;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    BOOST_DESCRIBE_CLASS(LightMaps, (Component), (maps), (), ())
};

/// The sky of a scene, for all cameras without one of their own. Whoever changes it puts it back.
class SceneSky : public Component {
public:
    std::shared_ptr<Material> material;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    BOOST_DESCRIBE_CLASS(SceneSky, (Component), (material), (), ())
};

}  // namespace engine
