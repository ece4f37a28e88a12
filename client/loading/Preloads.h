#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"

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
    /// Loads the effects of attacks.
    void FightStartPreLoad(const Names& aniStrList, const std::string& funName);
    /// Sounds by their numbers in the table, and effects by their paths without the ending. Nobody waits for these.
    void PreLoadFightSound(const std::vector<int>& soundIdList);
    void PreLoadBuffEffect(const Names& effectPath);
    void FightEndUnLoad();

    // Summoned characters. Throws std::invalid_argument for an unknown action.

    void PreLoadCallCavalier(const Names& aniStrList, const Names& modelStrList, const Names& actionStrList);
    void UnLoadCallCavalier(const Names& aniStrList, const Names& modelStrList, const Names& actionStrList);

    // The handbook.

    void PreLoadHandBook(const Names& aniStrList, const Names& modelStrList, const std::string& funName);
    void UnLoadLoadHandBook() { ResHandBook.clear(); }

protected:
    /// These assets are loaded with the first fight, and never let go.
    void KeepFromFirstFight(Names paths) { mKeptPaths = std::move(paths); }

private:
    struct Requested {
        std::string path;
        LoadTicket load = {};
        bool hasArrived = false;
    };
    using Batch = std::vector<std::shared_ptr<Requested>>;

    /// Calls back when all of them have come, also those that are let go meanwhile. `missing` begins the line for one
    /// that does not exist.
    static void Load(const Batch& batch, const std::string& missing, std::function<void()> done);
    /// Adds what no fight has asked for yet.
    void Request(const std::string& path, Batch& batch);
    void Preload(const std::string& aniStr, Batch& batch);

    /// By path.
    std::map<std::string, std::shared_ptr<Requested>> loadedRes;
    std::set<std::string> reserveRes;
    Names mAniStrList, mModelStrList, mReserveAniList;
    Names mKeptPaths;
    Batch mKept;
    Batch ResHandBook;
};

}  // namespace client
