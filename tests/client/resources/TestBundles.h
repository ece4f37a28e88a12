#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Asset.h"
#include "engine/asset/AssetKinds.h"

namespace client {

/// Gives assets by their paths, at once or when the test says so, and counts the loads that are not released.
class TestBundles : public MBundleManager {
public:
    std::map<std::string, std::shared_ptr<engine::Asset>, std::less<>> assets;
    std::map<std::string, int> held;
    /// Every path that was asked for, in that order.
    std::vector<std::string> asked;
    /// What is loaded in the background waits for the test.
    bool isSlow = false;

    void AddText(const std::string& path, const std::string& text) {
        assets[path] = std::make_shared<engine::TextAsset>(text);
    }

    std::shared_ptr<vessa::Asset> LoadSync(std::string_view name, Callback callback) override {
        Ask(name);
        if (callback) callback(Find(name));
        return std::make_shared<vessa::Asset>();
    }
    void LoadAsync(std::string_view name, Callback callback) override {
        Ask(name);
        mWaiting.emplace(name, std::move(callback));
        if (!isSlow) Arrive(name);
    }
    void Unload(std::string_view name) override { --held[std::string(name)]; }
    /// The oldest load of that path is done.
    void Arrive(std::string_view name) {
        const auto oldest = mWaiting.find(name);
        if (oldest == mWaiting.end()) throw std::out_of_range("no load waits for " + std::string(name));
        const auto call = mWaiting.extract(oldest);
        if (call.mapped()) call.mapped()(Find(name));
    }
    void ArriveAll() {
        while (ArriveOne()) {
        }
    }
    /// False when nothing is on its way.
    bool ArriveOne() {
        if (mWaiting.empty()) return false;
        Arrive(std::string(mWaiting.begin()->first));
        return true;
    }

private:
    void Ask(std::string_view name) {
        asked.emplace_back(name);
        ++held[std::string(name)];
    }
    std::shared_ptr<engine::Asset> Find(std::string_view name) const {
        const auto asset = assets.find(name);
        return asset == assets.end() ? nullptr : asset->second;
    }

    std::multimap<std::string, Callback, std::less<>> mWaiting;
};

}  // namespace client
