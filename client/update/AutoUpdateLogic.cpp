/*
 * Shows the updater's progress, version and questions, and lets the player leaf through characters
 * meanwhile. OnStart hands control to the updater, which calls back through the UpdateView
 * methods. Answers travel the other way: a button passes an action stored in the question to
 * Close, which runs it. At the end startup removes this window and loads the next one, whose
 * arrival is handled by a free function.
 */
#include "client/update/AutoUpdateLogic.h"

#include <utility>

#include "client/core/Random.h"
#include "client/resources/MBundleManager.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/update/GameStart.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/object/Template.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"

namespace client {
namespace {

/// The row of SkillUpgrading whose values are the characters to show.
constexpr int ShowcaseRow = 600;

// Text that is not a number counts as 0.
int NumberOf(const std::string& text) {
    return engine::ParseInt32(text).value_or(0);
}
std::string TextOf(const std::string& id) {
    return TTF::getLocalText(NumberOf(id)).value_or("");
}

/// Opens the window of the next part of the start. The updater's own is gone by then.
void ShowStartup(const std::shared_ptr<engine::Asset>& asset) {
    // The cast gives null both for an asset that did not load and for one of another kind, so one
    // branch handles both.
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) {
        const std::string line = "Load StartUp res is null; bundle:UI2/Startup";
        engine::LogError(line);
        // The bundle is unloaded before Recover, which may start everything again and load bundles
        // anew.
        MBundleManager::Instace->Unload("UI2/Startup");
        if (GameStart::Instance) GameStart::Instance->Recover(line, true);
        return;
    }
    const engine::Ref<engine::Node> window = engine::Instantiate(source->Root());
    GameStart::SetStartEnable(false);
    if (GameStart::Instance) GameStart::Instance->PlaceWindow(*window);
}

}  // namespace

void AutoUpdateLogic::OnStart() {
    // The directory type and Instance are in place before Begin hands over control. sdkSuccess is
    // read here, so whoever instantiates the template must set it before OnStart runs.
    Define::directoryType = directoryType;
    Instance = this;
    mUpdater.Begin(sdkSuccess);
}

void AutoUpdateLogic::OnDestroy() {
    Instance = nullptr;
    load = {};
}

void AutoUpdateLogic::MessageBox(UpdateQuestion asked) {
    // The parameter is moved from here on; the lines below have to read the member.
    question = std::move(asked);
    messageBox->SetActive(true);
    messageBoxYesNo->SetActive(question.type == MessageBoxType::MESSAGEBOX_YESNO);
    messageBoxYes->SetActive(question.type == MessageBoxType::MESSAGEBOX_YES);
    messageTitle->SetText(question.title);
    messageContent->SetText(question.content);
    // An empty title leaves the button with the text it already has.
    if (!question.yesTitle.empty()) messageYesTitle->SetText(question.yesTitle);
}

void AutoUpdateLogic::CloseMessageBox() {
    messageBox->SetActive(false);
}

// The action is taken by value because the buttons pass a member of question, which is cleared
// before the action runs. The action comes last so that it may ask the next question: clearing or
// closing afterwards would wipe that one out.
void AutoUpdateLogic::Close(std::function<void()> action) {
    question = {};
    CloseMessageBox();
    if (action) action();
}

void AutoUpdateLogic::DisplayProgress(const std::string& info, float done) {
    progress->SetValue(done);
    progressInfo->SetText(info);
}

void AutoUpdateLogic::DisplayVersion(const std::string& version) {
    versionLabel->SetText(version);
}

void AutoUpdateLogic::ShowBackground() {
    background->SetActive(true);
}

void AutoUpdateLogic::InitCharacterTips() {
    if (const auto row = Table::SkillUpgrading.Get(ShowcaseRow)) loadingDataIDs = row->Values;
    // This catches a missing row as well as one without values. SetLoadingView indexes the list
    // unchecked, so it must not be reached with an empty one.
    if (loadingDataIDs.empty())
        return engine::LogError("SkillUpgrading has no row " + std::to_string(ShowcaseRow) +
                                " with the characters to show while an update loads");
    const auto count = static_cast<std::int32_t>(loadingDataIDs.size());
    curLoadingDataIndex = static_cast<std::size_t>(MyRandom::Random(count));
    SetLoadingView();
}

void AutoUpdateLogic::ShowNext(int step) {
    if (loadingDataIDs.empty()) return;
    // Adding the size first keeps a step of -1 from wrapping below zero: with three entries, index
    // 0 becomes (0 + 3 - 1) % 3 = 2. A step of 1 from index 2 gives 0.
    curLoadingDataIndex =
        (curLoadingDataIndex + loadingDataIDs.size() + static_cast<std::size_t>(step)) % loadingDataIDs.size();
    SetLoadingView();
}

void AutoUpdateLogic::SetLoadingView() {
    const int id = loadingDataIDs[curLoadingDataIndex];
    const auto row = Table::LoadingData.Get(id);
    // Without its row the character shown before stays.
    if (!row) return engine::LogError("StartupLogic loadingDataIDs config == null id = " + std::to_string(id));
    // Param2 to Param4 hold the ids of texts, while Param5 and Param6 hold icon numbers written as
    // text.
    ShowCharacter({.isLeft = row->LihuiPos == 0,
                   .portrait = row->Param1,
                   .position = {row->PosX, row->PosY, 0},
                   .scale = row->Scale,
                   .name = TextOf(row->Param2),
                   .introduction = TextOf(row->Param3),
                   .cvName = TextOf(row->Param4),
                   .typeIcon = NumberOf(row->Param5),
                   .qualityIcon = NumberOf(row->Param6)});
}

void AutoUpdateLogic::startup() {
    // The next window may come in this very frame.
    GetNode().SetActive(false);
    engine::Destroy(GetNode());
    // The callback captures nothing of this window, which is already marked for destruction when
    // the bundle arrives.
    MBundleManager::Instace->LoadAsync("UI2/Startup", ShowStartup);
}

}  // namespace client
