#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace engine {
class Asset;
}

namespace client {

/// Loads what fights, summoned characters and the handbook will need, before they need it. Controllers and models are
/// given by name; `funName` is the script function that hears of the end, if there is one.
class Preloads {
public:
    using Names = std::vector<std::string>;

    // Fights. What they load stays until the end of the fight, reserved assets until a later one.

    /// For the next FightResourcePreLoad.
    void SetPreLoad(const Names& aniStrList, const Names& modelStrList, const Names& reserveModelList,
                    const Names& reserveAniList, const std::vector<int>& reserveSoundList,
                    const Names& reserveEffectList);
    void FightResourcePreLoad(std::function<void()> action);
    /// The effects of attacks.
    void FightStartPreLoad(const Names& aniStrList, const std::string& funName);
    void FightEndUnLoad();

    // Summoned characters. Throws std::invalid_argument for an unknown action.

    void PreLoadCallCavalier(const Names& aniStrList, const Names& modelStrList, const Names& actionStrList);
    void UnLoadCallCavalier(const Names& aniStrList, const Names& modelStrList, const Names& actionStrList);

    // The handbook.

    void PreLoadHandBook(const Names& aniStrList, const Names& modelStrList, const std::string& funName);
    void UnLoadLoadHandBook();

protected:
    /// Loaded with the first fight, and never let go.
    void KeepFromFirstFight(Names paths) { mKept = std::move(paths); }

private:
    enum class LoadState { STATE_LOADING, STATE_LOADED };
    struct Requested {
        LoadState state;
        /// The number of the batch that asked for it.
        int batch;
    };
    using Arrived = std::function<void(const std::string& path, bool isFound)>;

    /// Tells of each asset, and when all of them have come.
    static void LoadAll(const Names& paths, const Arrived& arrived, std::function<void()> done);
    void LoadFightBatch(const Names& paths, const std::string& missing, std::function<void()> done);
    /// Adds what no fight has asked for yet.
    void Request(const std::string& path, Names& batch);
    void Preload(const std::string& aniStr, Names& batch);

    /// By path. Loads on their way hold it: they may outlive the loading screen.
    const std::shared_ptr<std::map<std::string, Requested>> loadedRes =
        std::make_shared<std::map<std::string, Requested>>();
    std::set<std::string> reserveRes;
    int mBatch = 0;
    Names mAniStrList, mModelStrList, mReserveAniList;
    Names mKept;
    Names ResHandBook;
};

}  // namespace client
