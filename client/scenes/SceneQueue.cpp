/*
 * Runs scene loads and unloads in the order they were pushed, keeping the current one at the front
 * of the deque. DoSceneOperation starts it and hands SceneSets or SceneLoader a callback; when
 * that runs, OnOver removes the operation, tells GameLogic of a finished load and lets the next
 * start.
 */
#include "client/scenes/SceneQueue.h"

#include <utility>

#include "client/core/TarvoSceneManager.h"
#include "client/scenes/GameLogic.h"
#include "client/scenes/SceneLoader.h"
#include "client/scenes/SceneSets.h"
#include "engine/base/Log.h"

namespace client {

void SceneQueue::OnDestroy() {
    sceneOperationQueue.clear();
    TarvoSceneManager::DestroyInstance();
}

void SceneQueue::Push(SceneOperation operation) {
    sceneOperationQueue.push_back(std::move(operation));
    DoSceneOperation();
}

void SceneQueue::DoSceneOperation() {
    // Operations that end inside the call that starts them come back here.
    if (std::exchange(mIsStarting, true)) return;
    while (!mIsUnderWay && !sceneOperationQueue.empty()) Start(sceneOperationQueue.front());
    mIsStarting = false;
}

// Taken by value, because OnOver may remove the front while this still runs.
void SceneQueue::Start(SceneOperation operation) {
    mIsUnderWay = true;
    const auto over = [self = engine::Ref(this), number = ++mStarted](bool isSet) {
        // With mStarted at 3, a late end of operation 2 is ignored.
        if (self && self->mIsUnderWay && self->mStarted == number) self->OnOver(isSet);
    };
    try {
        if (operation.sceneOperationType == SceneOperationType::Load) {
            // Before the scenes: they may stand already, and the scripts hear of this number.
            TarvoSceneManager::Instance().SceneId = operation.sceneId;
            SceneSets::Instance->CreateAllSceneFunc(operation.SceneNameList, operation.state, [over] { over(true); });
        } else {
            SceneLoader::Instance->UnloadAllScenes([over] { over(false); });
        }
    } catch (...) {
        engine::LogCaught("scene operation");
        // A start that throws ends its operation too; otherwise the queue would stand still.
        over(false);
    }
}

void SceneQueue::OnOver(bool isSet) {
    const SceneOperation done = std::move(sceneOperationQueue.front());
    sceneOperationQueue.pop_front();
    // Cleared before LoadOver, so an operation pushed from there can start.
    mIsUnderWay = false;
    if (isSet && GameLogic::Instance)
        GameLogic::Instance->LoadOver();
    else if (isSet && !done.SceneNameList.empty())
        engine::LogError("Scene " + done.SceneNameList.front() +
                         ": without a GameLogic the scripts do not hear that it stands");
    DoSceneOperation();
}

}  // namespace client
