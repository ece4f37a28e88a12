/*
 * Checks when the shader programs of materials are made: while an asset that shows them loads, or
 * on request through WarmUpLater. The tests write small asset files to a temporary folder, load
 * them within one step of the loop and ask ColdPass whether a form still lacks its program.
 */
#include <unistd.h>

#include "engine/asset/AssetKinds.h"
#include "engine/asset/AssetLoading.h"
#include "engine/asset/Content.h"
#include "engine/base/Files.h"
#include "engine/render/WarmUp.h"
#include "tests/engine/render/Stage.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

class WarmUps : public Stage {
protected:
    WarmUps() {
        RegisterBasicAssets(AssetKinds::All());
        RegisterRenderAssets(AssetKinds::All());
        Content::Current().SetLooseFolder(folder);
    }
    ~WarmUps() override {
        // The current content is shared beyond this test, so it has to let go of the folder before
        // that is deleted.
        Content::Current().SetLooseFolder({});
        fs::remove_all(folder);
    }
    std::shared_ptr<Asset> Load(const std::string& name, const std::string& text) {
        WriteFile(folder / "Assets/Res" / name, text);
        const auto loading = Content::Current().LoadLater(name);
        loop.Step();
        EXPECT_TRUE(loading->IsDone());
        return loading->Result();
    }

    // The process number keeps test runs at the same time out of each other's files.
    const fs::path folder = fs::temp_directory_path() / ("client-warm-ups-" + std::to_string(getpid()));
};

TEST_F(WarmUps, LoadsBringTheProgramsOfWhatTheyShowAndNoOthers) {
    WriteFile(folder / "Assets/Res/Coat.mat", R"({"shader": "Lit"})");
    const auto figure =
        Load("Figure.prefab", R"({"components": [{"SkinnedMeshRenderer": {"materials": ["Coat.mat"]}}]})");
    const auto coat = Content::Current().Find<Material>("Coat.mat");
    EXPECT_FALSE(coat->ColdPass(VertexForm::Skinned));
    EXPECT_TRUE(coat->ColdPass(VertexForm::Plain)) << "it follows bones";
    const auto hat = std::dynamic_pointer_cast<Material>(Load("Hat.mat", R"({"shader": "Lit"})"));
    EXPECT_TRUE(hat->ColdPass(VertexForm::Plain)) << "its shader came with bones";

    Load("House.prefab", R"({"components": [{"MeshRenderer": {"materials": ["Coat.mat"]}}]})");
    // The hat is not part of the house, but its shader is the one of the coat, and the programs
    // belong to both.
    EXPECT_FALSE(hat->ColdPass(VertexForm::Plain));
}

TEST_F(WarmUps, OthersAreMadeWhenSomebodyAsks) {
    const auto glass = std::make_shared<Material>(Shader::BuiltIn("Blended"));
    // An entry without a material is allowed and does not hold up the others.
    const auto preparation = WarmUpLater({{glass}, {nullptr}});
    EXPECT_FALSE(preparation->IsDone());
    loop.Step();
    EXPECT_TRUE(preparation->IsDone());
    EXPECT_FALSE(glass->ColdPass(VertexForm::Plain));
    // Everything is made already, so this is done at once, without a step.
    EXPECT_TRUE(WarmUpLater({{glass}})->IsDone());
}

}  // namespace
