#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"

namespace engine {

class Material;
class Texture;

/// Light that shines along the +z of its node. The first one that is on counts. A world without any has a default
/// light; where all are off it is dark but for the ambient light.
class Light : public Component {
public:
    enum class Kind { Spot, Directional, Point, Area, Disc };
    enum class Shadows { None, Hard, Soft };
    enum class Importance { Automatic, Important, Unimportant };
    BOOST_DESCRIBE_NESTED_ENUM(Kind, Spot, Directional, Point, Area, Disc)
    BOOST_DESCRIBE_NESTED_ENUM(Shadows, None, Hard, Soft)
    BOOST_DESCRIBE_NESTED_ENUM(Importance, Automatic, Important, Unimportant)

    /// May be brighter than 1.
    Color color{0.8f, 0.8f, 0.75f, 1};
    /// Multiplies the colour.
    float intensity = 1;

    // Templates set these. They have no effect: every light comes from afar, such as the sun's, and reaches everything.
    Kind kind = Kind::Directional;
    float range = 10;
    /// In degrees.
    float spotAngle = 30;
    /// How much of it surfaces throw back.
    float bounceIntensity = 1;
    Shadows shadows = Shadows::None;
    std::shared_ptr<Texture> cookie;
    float cookieSize = 10;
    std::shared_ptr<DataRecord> flare;
    Importance renderMode = Importance::Automatic;
    std::uint32_t cullingMask = 0xFFFFFFFF;

    /// Sets the light for all shaders; called before each camera is drawn.
    static void TellShaders();

protected:
    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(Light, (Component),
                         (color, intensity, kind, range, spotAngle, bounceIntensity, shadows, cookie, cookieSize, flare,
                          renderMode, cullingMask),
                         (), ())
};

/// A glow around the light on the same node. Templates have it; nothing draws it.
class Halo : public Component {
private:
    BOOST_DESCRIBE_CLASS(Halo, (Component), (), (), ())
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
