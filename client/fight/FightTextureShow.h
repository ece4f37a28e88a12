#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "client/tables/FightActionData.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Camera;
class ParticleSystem;
class Texture;
class WidgetSprite;
class WidgetTexture;
}  // namespace engine

namespace client {

/// Pictures and effects that cover the whole screen for a moment: rows of the table "FightTexture". It has a clock of
/// its own, which its own stop of the game's time does not stop. Its node is on while it shows.
class FightTextureShow : public engine::Component {
public:
    /// Where effects go: before the pictures, between them, behind them. Each has a widget, with which it is drawn.
    engine::Ref<engine::Node> ForwardEffectRoot, EffectRoot, BehindEffectRoot;
    engine::Ref<engine::WidgetTexture> texture, texture1;
    engine::Ref<engine::WidgetSprite> bg;

    /// Of a picture that covers a screen of any shape.
    static glm::ivec2 SizeOn(glm::vec2 screen);

    /// Ends what shows. `TextureName` may name other pictures than the row: "first|second".
    void Show(std::shared_ptr<const FightTextureRecord> row, const std::string& TextureName);
    /// Ends what shows, and forgets its effects, which otherwise stay loaded.
    void Reset();

    /// Pictures stay loaded until the action ends. One that is there already stays.
    void OnAddTexture(const std::string& path, LoadTicket texture) { TextureDic.try_emplace(path, std::move(texture)); }
    bool CheckHaveTexture(const std::string& path) const { return TextureDic.contains(path); }
    void OnReleaseTexture() { TextureDic.clear(); }

    enum EffectLayerType { FORWARD, CENTRE, BEHIND };
    /// Null for any other layer.
    engine::Ref<engine::Node> OnGetEffectParent(int layer) const;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { End(); }
    void OnDestroy() override;

private:
    /// A row of the table "FightTextureAction".
    struct Step {
        std::shared_ptr<const FightTextureActionRecord> data;
        bool hasBegun = false;
    };
    struct ShownEffect {
        LoadTicket load;
        engine::Ref<engine::Node> node;
        engine::Ref<engine::ParticleSystem> particle;
    };

    /// False when there is none.
    bool LoadPicture(engine::WidgetTexture& shown, const std::string& name);
    void LoadEffect(std::size_t place, const std::string& name);
    void OnInitEffect(std::size_t place, const std::shared_ptr<engine::Asset>& asset, const std::string& path);
    void AddSteps(const std::string& display);
    void Apply(const FightTextureActionRecord& step);
    static void Finish(const FightTextureActionRecord& step);
    void End();
    /// Of the panel that draws it.
    glm::vec2 WindowSize() const;

    /// Nothing while it does not show.
    std::shared_ptr<const FightTextureRecord> data;
    std::vector<Step> actionList;
    std::array<ShownEffect, 3> mEffects;
    float time = 0;
    std::map<std::string, LoadTicket> TextureDic, mLoadedEffects;

    BOOST_DESCRIBE_CLASS(FightTextureShow, (Component),
                         (ForwardEffectRoot, EffectRoot, BehindEffectRoot, texture, texture1, bg), (), ())
};

/// Says where the pictures are.
class FuncMgr : public engine::Component {
public:
    static inline engine::Ref<FuncMgr> Instance;

    engine::Ref<FightTextureShow> fightTextureShow;

protected:
    void OnStart() override { Instance = this; }

private:
    BOOST_DESCRIBE_CLASS(FuncMgr, (Component), (fightTextureShow), (), ())
};

/// Older templates of the fight's windows carry it. It shows nothing.
class SplitScreenLogic : public engine::Component {
public:
    engine::Ref<engine::WidgetTexture> Texture1, Texture2;
    engine::Ref<engine::Camera> uiCam;
    std::shared_ptr<engine::Texture> CtrlTex;

private:
    BOOST_DESCRIBE_CLASS(SplitScreenLogic, (Component), (Texture1, Texture2, uiCam, CtrlTex), (), ())
};

}  // namespace client
