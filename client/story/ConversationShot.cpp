/*
 * Shows a subtitle while its clip runs. Its type decides between the plain label and the one with
 * the typewriter effect, and which picture lies behind it. The behaviour remembers the nodes that
 * it switched on and hides just these when it stops; it also raises a flag on the shown cut-scene
 * for its label and clears both flags at the end. Cover brings up only the picture, without the
 * text.
 */
#include "client/story/ConversationShot.h"

#include "client/story/CutScene.h"
#include "client/story/TimelineMgr.h"
#include "client/tables/TableHelper.h"
#include "client/widgets/TypewriterEffectEx.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetLabel.h"

namespace client {
namespace {

/// The picture behind a subtitle; null for plain ones.
engine::Ref<engine::Node> Background(dialogType type) {
    const engine::Ref<TimelineMgr> manager = TimelineMgr::Instance;
    if (type == dialogType::Special) return manager->effectLabelBG;
    return type == dialogType::Translucence ? manager->effectLabelTranslucenceBG : nullptr;
}

class ConversationPlayable : public engine::ClipBehaviour {
public:
    ConversationPlayable(std::string text, dialogType type, bool needBg)
        : mText(std::move(text)), mType(type), mNeedBg(needBg) {}

    void OnPlay(const engine::ClipFrame&) override {
        const engine::Ref<TimelineMgr> manager = TimelineMgr::Instance;
        const auto scene = TimelineMgr::Shown();
        // Without a shown cut-scene this play adds nothing to mShown, so OnStop has nothing of it
        // to hide.
        if (!scene) return;
        if (mType != dialogType::Common && manager->effectLabel) {
            scene->CurSpecialLabelNeedShow = true;
            Show(manager->effectLabel->GetNode());
            manager->effectLabel->SetContent(mText);
            manager->effectLabel->ResetToBeginning();
        } else if (mType == dialogType::Common && manager->label) {
            scene->CurLabelNeedShow = true;
            manager->label->SetText(mText);
            Show(manager->label->GetNode());
        }
        if (mNeedBg) Show(Background(mType));
    }

    void OnStop(const engine::ClipFrame&) override {
        // A node may be gone by now, which leaves its reference null. After a second play the list
        // names nodes twice, which only hides them again.
        for (const engine::Ref<engine::Node> node : mShown)
            if (node) node->SetActive(false);
        if (const auto scene = TimelineMgr::Shown()) scene->CurLabelNeedShow = scene->CurSpecialLabelNeedShow = false;
    }

private:
    void Show(engine::Ref<engine::Node> node) {
        if (!node) return;
        node->SetActive(true);
        mShown.push_back(node);
    }

    std::string mText;
    dialogType mType;
    bool mNeedBg;
    std::vector<engine::Ref<engine::Node>> mShown;
};

}  // namespace

std::shared_ptr<engine::ClipBehaviour> ConversationShot::MakeBehaviour() const {
    // The text is fetched when the behaviour is made, not when it plays; dicId -1 means that
    // dialogStr is used as it stands.
    return std::make_shared<ConversationPlayable>(dicId != -1 ? TableHelper::GetDictionaryInfo(dicId) : dialogStr, type,
                                                  needBg);
}

void ConversationShot::Cover() const {
    if (const engine::Ref<engine::Node> background = needBg ? Background(type) : nullptr) background->SetActive(true);
}

}  // namespace client
