#pragma once

#include <boost/core/demangle.hpp>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Enlisted.h"
#include "engine/object/Ref.h"

namespace engine {
class Camera;
}

namespace client {

/// The developers' operations on the running game. A template binds its buttons to these; the buttons of the
/// developers' overlay call the same. All share one state, so that each can take back a change of another.
class GmDeBug : public engine::Component {
public:
    /// Hides all windows; the next call shows them again.
    static void HideUI();
    /// Brings back the windows and the picture, if they are hidden.
    static void ShowEverything();
    static void FPSUnlimit();
    static void ClearCache();
    static void Disconnect();
    static void LOWMEMORY();
    static void StaticCombine();
    /// Lets no camera draw anything, until the next call.
    static void Batterysavetest();
    /// Opens the next of the test addresses of the deployment.
    static void OpenUrl();
    static void HDR();
    static void EnablePostEffect();
    /// Draws with 1/2, 2/3, 3/4, 4/5, 5/6 of the width and height, and then with all of them again.
    static void HardwareScaler();
    /// Shows the costs of a frame.
    static void ShowToolPanel();
    /// Opens the inspector.
    static void ShowHierarchy();

    // Dumps of what takes the memory. They are appended to files in the folder "Debug" beside the player's data.

    static void ShowAssetDic();
    static void GetRuntimeMemoryAll();
    static void GetTextureMemory();
    static void GetAudioClipMemory();
    static void GetMeshMemory();
    static void GetAnimationClipMemory();
    /// Dumps the memory of all living assets of a class.
    template <class T>
    static void GetRuntimeMemory(const std::string& fileName) {
        std::vector<UsedMemory> used;
        engine::Enlisted<T>::ForEach([&](const T& asset) { used.push_back({asset.AssetName(), asset.MemorySize()}); });
        Dump(boost::core::demangle(typeid(T).name()), used, fileName);
    }
    /// Makes the folder and the file if they are missing. Throws for what cannot be written.
    static void OutputFileAppend(const std::string& folder, const std::string& fileName, const std::string& content);

    static inline int HardwareScalerLevel = 0;
    /// The size of the picture in pixels before the first scaling.
    static inline int mOriginWidth = 0, mOriginHeight = 0;
    static inline int scaleWidth = 0, scaleHeight = 0;
    static inline bool DisplayAll = true;
    static inline int urlIndex = 0;

private:
    struct UsedMemory {
        std::string name;
        std::size_t bytes;
    };
    struct SavedMask {
        engine::Ref<engine::Camera> camera;
        std::uint32_t mask;
    };
    static void Dump(const std::string& kind, const std::vector<UsedMemory>& used, const std::string& fileName);

    static inline std::vector<SavedMask> CullingMaskList;

    BOOST_DESCRIBE_CLASS(GmDeBug, (Component),
                         (HardwareScalerLevel, mOriginWidth, mOriginHeight, scaleWidth, scaleHeight, DisplayAll,
                          urlIndex, HideUI, FPSUnlimit, ClearCache, Disconnect, LOWMEMORY, StaticCombine,
                          Batterysavetest, OpenUrl, HDR, EnablePostEffect, HardwareScaler, ShowToolPanel, ShowHierarchy,
                          ShowAssetDic, GetRuntimeMemoryAll, GetTextureMemory, GetAudioClipMemory, GetMeshMemory,
                          GetAnimationClipMemory, OutputFileAppend),
                         (), ())
};

}  // namespace client
