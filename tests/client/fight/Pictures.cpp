/*
 * Checks the full-screen pictures that a fight puts over itself: their size, the stopping and
 * giving back of the global time scale, the clock they hand to materials, and their place in the
 * order of an attack. The fixture builds one FightTextureShow below a hidden node, hands it to the
 * FuncMgr and fills two tables with rows that refer to each other. Some tests call the show
 * directly with row 4, while the last one goes through Attack and Strike, so that the columns of
 * the attack decide when the pictures come.
 */
#include "client/fight/FightTextureShow.h"
#include "client/render/MaterialAnimations.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetTexture.h"
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::ElementsAre;

namespace {

class Pictures : public FightStage {
protected:
    Pictures() {
        const auto node = engine::NewNode("Pictures", root->list[0]);
        // The node starts hidden, so a test that finds it active knows that a show has begun.
        node->SetActive(false);
        show = node->Add<FightTextureShow>();
        show->texture = engine::NewNode("First", node)->Add<engine::WidgetTexture>();
        show->texture1 = engine::NewNode("Second", node)->Add<engine::WidgetTexture>();
        for (auto* layer : {&show->ForwardEffectRoot, &show->EffectRoot, &show->BehindEffectRoot})
            *layer = engine::NewNode("Layer", node);
        engine::NewNode("Fight")->Add<FuncMgr>()->fightTextureShow = show;
        for (const char* name : {"Anna.png", "Ben.png"})
            bundles->assets["Texture/Card/" + std::string(name)] =
                std::make_shared<engine::Texture>(engine::Picture(1, 1));
        AddTemplate("Effect_/Skill/Glow.prefab", R"({"name": "Glow"})");
        // Row 4 lasts one second and names the actions 1, 2, 3 and 9. The table below has no 9,
        // which is where the error line in StopTheFightAndNotThemselves comes from.
        Table::FightTexture.Parse(
            Row(4,
                "LastTime Delay Icon Effect PosX PosY Area Display EffectExtra0 EffectExtra1 EffectLay0 "
                "EffectLay1 EffectLay2 Icon1",
                {{"LastTime", "1"},
                 {"Icon", "Anna.png"},
                 {"Effect", "Glow"},
                 {"EffectLay0", "1"},
                 {"Display", "1;2;3;9"}}));
        Table::FightTextureAction.Parse(
            "INT\nId\n1\t5\t0\t0.6\t0\t0\t0\n2\t0\t0.2\t0.4\t1\t3\t1\n3\t1\t0\t0\t0\t0.5\t0\n");
        Step();
        // Whatever the setup has logged is dropped, because tests compare the whole log with their
        // own lines.
        log.Take();
    }
    // The tables are static and outlive the fixture, so they are emptied for the tests that
    // follow.
    ~Pictures() override {
        Table::FightTexture.Parse("");
        Table::FightTextureAction.Parse("");
    }
    void Show(const std::string& names = "") { show->Show(Table::FightTexture.Get(4), names); }

    engine::Ref<FightTextureShow> show;
};

TEST_F(Pictures, CoverScreensOfAnyShape) {
    // The picture keeps 16:9 and grows until no edge of the screen is bare. A height of 768 needs
    // a width of 768 * 16 / 9 = 1365, and in the next case a width of 2400 needs a height of 1350.
    EXPECT_EQ(FightTextureShow::SizeOn({1024, 768}), glm::ivec2(1365, 768));
    EXPECT_EQ(FightTextureShow::SizeOn({2400, 1080}), glm::ivec2(2400, 1350));
    EXPECT_EQ(FightTextureShow::SizeOn({862, 485}), glm::ivec2(862, 485));
}

TEST_F(Pictures, StopTheFightAndNotThemselves) {
    Show("Ben.png");
    EXPECT_THAT(Calls(), ElementsAre("FightTextureLoadOver"));
    EXPECT_THAT(Lines(), ElementsAre("error FightTextureAction 配置文件不匹配，请检查是否同步完整!"));
    // The name that is passed wins over the Icon of the row, which is Anna.png.
    EXPECT_EQ(show->texture->MainTexture(), bundles->assets["Texture/Card/Ben.png"]);
    EXPECT_EQ(show->texture->Alpha(), 0.5f);
    EXPECT_EQ(engine::Time().scale, 0);
    const auto glow = show->EffectRoot->Child(0);
    Pass(0.3f);
    // Action 2 goes from 1 to 3 between 0.2 and 0.4 seconds, so at 0.3 it is halfway, at 2. It
    // gets there although the time scale is 0.
    EXPECT_NEAR(glow->LocalScale().x, 2, 0.15f);
    EXPECT_EQ(engine::Time().scale, 0);
    Pass(0.34f);
    EXPECT_NEAR(glow->LocalScale().x, 3, 0.001f);
    // At 0.64 seconds the 0.6 of action 1 are over and the fight runs again, while the pictures
    // stay until their full second has passed.
    EXPECT_EQ(engine::Time().scale, 1);
    EXPECT_TRUE(show->GetNode().Active());
    Pass(0.4f);
    EXPECT_FALSE(show->GetNode().Active());
    EXPECT_FALSE(glow);
}

TEST_F(Pictures, TellMaterialsTheirTimeFromTheBeginning) {
    const auto update = engine::NewNode("Wave")->Add<TextureUvUpdate>();
    update->material = std::make_shared<engine::Material>();
    Show();
    Pass(0.3f);
    EXPECT_NEAR(update->material->GetFloat("_mTime"), 0.3f, 0.05f);
    // The second call sets the value back at once, without waiting for a frame.
    Show();
    EXPECT_EQ(update->material->GetFloat("_mTime"), 0);
}

TEST_F(Pictures, GiveTheTimeBackWhateverEndsThem) {
    Show();
    // Time already stands still here. If this call took the 0 for the scale to give back, Reset
    // would leave the fight frozen.
    Show();  // over a running one
    show->Reset();
    EXPECT_EQ(engine::Time().scale, 1);
    Show();
    show->GetNode().Parent()->SetActive(false);
    EXPECT_EQ(engine::Time().scale, 1);
    // Nothing would run in a hidden window to start the time again, so it must not be stopped in
    // the first place.
    Show();  // in a hidden window
    EXPECT_EQ(engine::Time().scale, 1);
    show->GetNode().Parent()->SetActive(true);
    Show();
    engine::DestroyNow(show->GetNode());
    EXPECT_EQ(engine::Time().scale, 1);
}

TEST_F(Pictures, ComeOnceBeforeTheFirstAnimation) {
    // SkillBeginPic brings the pictures of Skill01 forward to the start of the action. TextureStr
    // names the same state, and must not bring them a second time when it begins.
    Attack({{"TextureStr", "Skill01;4"}, {"SkillBeginPic", "Skill01"}});
    Strike();
    EXPECT_TRUE(show->GetNode().Active());
    // The state begins while they still show.
    Pass(1.1f);
    EXPECT_EQ(StateOf(1), "Skill01");
    EXPECT_FALSE(show->GetNode().Active());
    Pass(2);
    EXPECT_EQ(Calls().back(), "OnCastOver 1");

    // A skip before the state does not take the next action its pictures.
    Strike();
    Run("FightFunction.ClearAllSkillEffect(1)");
    // Without SkillBeginPic the pictures wait for their state, so they are absent right after
    // Strike and there half a second later.
    Attack({{"TextureStr", "Skill01;4"}});
    Strike();
    EXPECT_FALSE(show->GetNode().Active());
    Pass(0.5f);
    EXPECT_TRUE(show->GetNode().Active());
    Pass(3);
    Attack({{"TextureStr", "Skill01;4"}, {"SkillBeginPic", "Skill01"}});

    // Skipped, there are none at all.
    Strike("true");
    EXPECT_FALSE(show->GetNode().Active());
}

}  // namespace
