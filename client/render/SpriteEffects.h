#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "client/render/EffectLife.h"

namespace engine {
class Material;
class SkinnedMeshRenderer;
class WidgetAtlas;
}  // namespace engine

namespace client {

class BatchedEffectRender;
class BatchedMesh;

/// A small picture from an atlas that turns, changes its colour and its size, and lives for a moment. All of one layer
/// and material are one draw, whose material gets their colours as "_Colors0", "_Colors1" and so on.
class SpriteEffect : public EffectLife {
public:
    /// About its own upright axis, in degrees a second.
    float RotationSpeed = 0;
    std::shared_ptr<engine::WidgetAtlas> mAtlas;
    std::string mSpriteName;

    virtual void AddTo(BatchedMesh& mesh) = 0;

protected:
    /// All of one kind are drawn by the node of that name.
    virtual const char* BatchName() const = 0;
    /// Starts its life. Without its sprite it stays hidden.
    void Begin();
    virtual void Join();
    void Leave();
    void OnFrame() override;
    void OnDestroy() override { Leave(); }

    /// The part of the texture that it shows.
    engine::Rect mUvs;

private:
    std::shared_ptr<engine::Material> mMaterial;
    /// Draws this effect. Each scene has a batch of its own.
    engine::Ref<BatchedEffectRender> mBatch;
    /// The layer at the time of joining.
    int mLayer = 0;

    BOOST_DESCRIBE_CLASS(SpriteEffect, (EffectLife), (RotationSpeed, mAtlas, mSpriteName), (), ())
};

/// Shows its picture on a level square, and begins anew each time that it is enabled.
class PlaneEffect : public SpriteEffect {
public:
    void AddTo(BatchedMesh& mesh) override;

protected:
    const char* BatchName() const override { return "PlaneEffectRenderer"; }
    void OnEnable() override { Begin(); }
    void OnDisable() override { Leave(); }

private:
    BOOST_DESCRIBE_CLASS(PlaneEffect, (SpriteEffect), (), (), ())
};

/// Shows its picture on the mesh of the renderer beside it, which is then disabled. It lives once, whether it is
/// enabled or not.
class MeshEffect : public SpriteEffect {
public:
    void AddTo(BatchedMesh& mesh) override;

protected:
    const char* BatchName() const override { return "BatchedMeshEffectRenderer"; }
    void OnCreate() override { Begin(); }
    void Join() override;

private:
    BOOST_DESCRIBE_CLASS(MeshEffect, (SpriteEffect), (), (), ())
};

/// Draws the sprites of one kind. The first that needs it makes it.
class BatchedEffectRender : public engine::Component {
public:
    static BatchedEffectRender& Instance(const std::string& name);

    void Add(int layer, const std::shared_ptr<engine::Material>& material, SpriteEffect& effect);
    void Remove(int layer, const std::shared_ptr<engine::Material>& material, SpriteEffect& effect);

protected:
    void OnLate() override;

private:
    struct Group {
        std::vector<engine::Ref<SpriteEffect>> effects;
        engine::Ref<engine::SkinnedMeshRenderer> renderer;
        bool needUpdateMesh = true;
    };
    void Rebuild(int layer, const std::shared_ptr<engine::Material>& material, Group& group);

    static inline std::map<std::string, engine::Ref<BatchedEffectRender>> sInstances;
    std::map<std::pair<int, std::shared_ptr<engine::Material>>, Group> mGroups;

    BOOST_DESCRIBE_CLASS(BatchedEffectRender, (Component), (), (), ())
};

}  // namespace client
