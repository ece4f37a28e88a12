/*
 * Exercises the static debug actions of GmDeBug against a device without real output, a loop and a
 * pipeline that are built anew for each test. The actions keep their progress in static members
 * and reach cameras, the address opener and files through shared engine state. A test therefore
 * presses an action several times, compares what it left behind, and puts back the shared hooks
 * and lists it changed.
 */
#include <gmock/gmock.h>

#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/tools/GmDeBug.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Texture.h"
#include "engine/run/Loop.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class DebugActions : public testing::Test {
protected:
    // Console logging is a global switch, so the destructor turns it on again for the tests that
    // follow.
    DebugActions() { engine::SetLogToConsole(false); }
    ~DebugActions() override { engine::SetLogToConsole(true); }

    // The resolutions expected below are fractions of this 1920x1080. The device is declared
    // before the pipeline because the pipeline is built from it.
    engine::RenderDevice device{{.kind = engine::DeviceKind::Null, .width = 1920, .height = 1080}};
    engine::Loop loop;
    engine::RenderPipeline pipeline{device};
    LogCapture log;
};

TEST_F(DebugActions, ScaleTheResolutionInFiveStepsAndBack) {
    float scale = 0;
    // The listener writes to a local variable, so it must be removed under the same key before the
    // test returns.
    GameSetting::onChange.Add(this, [&](Setting what, float value) {
        if (what == Setting::RenderScale) scale = value;
    });
    std::vector<std::string> sizes;
    // Six sizes and then the first again: 1/2, 2/3, 3/4, 4/5, 5/6 and the whole of 1920x1080. The
    // seventh press shows the wrap to 960x540.
    for (int press = 0; press < 7; ++press) {
        GmDeBug::HardwareScaler();
        sizes.push_back(std::to_string(GmDeBug::scaleWidth) + "x" + std::to_string(GmDeBug::scaleHeight));
        EXPECT_NEAR(scale * 1080, GmDeBug::scaleHeight, 0.01f);
    }
    GameSetting::onChange.Remove(this);
    EXPECT_THAT(sizes, ElementsAre("960x540", "1280x720", "1440x810", "1536x864", "1600x900", "1920x1080", "960x540"));
}

TEST_F(DebugActions, GiveEachCameraItsOwnMaskBack) {
    std::vector<engine::Ref<engine::Camera>> cameras;
    const auto add = [&](std::uint32_t mask) {
        cameras.push_back(engine::NewNode("Camera")->Add<engine::Camera>());
        cameras.back()->cullingMask = mask;
    };
    const auto masks = [&] {
        std::vector<std::uint32_t> all;
        for (const auto& camera : cameras) all.push_back(camera->cullingMask);
        return all;
    };
    for (const std::uint32_t mask : {1, 2, 4}) add(mask);
    GmDeBug::Batterysavetest();
    EXPECT_THAT(masks(), ElementsAre(0, 0, 0));
    // The masks come back by camera, not by position. The camera with mask 1 is gone, the disabled
    // one still gets its 2, and the two added in between keep 8 and 16 although nothing was stored
    // for them.
    engine::DestroyNow(*cameras[0]);
    cameras.erase(cameras.begin());
    cameras[0]->SetEnabled(false);
    add(8);
    add(16);
    GmDeBug::Batterysavetest();
    EXPECT_THAT(masks(), ElementsAre(2, 4, 8, 16));
}

TEST_F(DebugActions, OpenTheTestAddressesInTurn) {
    std::vector<std::string> opened;
    // The opener is swapped for one that only records, so no browser starts. The old one goes back
    // at the end, since this one refers to a local list.
    const auto before = std::exchange(engine::ThisDevice().open, [&](const std::string& address) {
        opened.push_back(address);
        return true;
    });
    GmDeBug::urlIndex = 0;
    GmDeBug::OpenUrl();
    Define::TestAddresses = {"https://example.com", "localhost:80"};
    for (int press = 0; press < 3; ++press) GmDeBug::OpenUrl();
    EXPECT_THAT(opened, ElementsAre("https://example.com", "http://localhost:80", "https://example.com"));
    Define::TestAddresses.clear();
    engine::ThisDevice().open = before;
}

TEST_F(DebugActions, DumpWhatTheLivingAssetsTake) {
    const FolderOfTest folder;
    // At four bytes a pixel, 512 x 1024 makes 2097152 bytes, the 2MB expected in the dump.
    const auto picture = std::make_shared<engine::Texture>(512, 1024);
    picture->SetAssetName("Sail.png");
    GmDeBug::GetTextureMemory();
    EXPECT_THAT(log.Take(), ElementsAre("plain RuntimeTextureMemory.txt update complite"));
    const std::string once = folder.Read("files/Debug/RuntimeTextureMemory.txt");
    EXPECT_TRUE(once.starts_with("\uFEFFengine::Texture - 2")) << once;
    EXPECT_THAT(once, HasSubstr("\n\tengine::Texture object (Sail.png) using: 2MB\n"));
    GmDeBug::GetAnimationClipMemory();
    EXPECT_THAT(folder.Read("files/Debug/RuntimeAnimationMemory.txt"),
                testing::EndsWith("\n\tengine::AnimationClip total using memory: 0MB\n"));
    GmDeBug::GetTextureMemory();
    const std::string twice = folder.Read("files/Debug/RuntimeTextureMemory.txt");
    // The second dump is appended to the first, but the byte order mark, three bytes in UTF-8,
    // stands only at the start of the file.
    EXPECT_EQ(twice.size(), 2 * once.size() - 3);

    // The caller hears that the file was not written.
    folder.Write("files/full", "");
    log.Take();
    // A plain file stands where the folder should be, so nothing can be created below it.
    EXPECT_ANY_THROW(GmDeBug::OutputFileAppend(folder.root / "files/full", "a.txt", "text"));
    EXPECT_THAT(log.Take(), testing::IsEmpty());
}

}  // namespace
