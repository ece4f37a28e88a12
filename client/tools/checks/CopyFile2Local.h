#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"

namespace engine {
class Node;
}

namespace client {

/// The purpose of a rule.
enum class PathType : std::int32_t {
    UIBoxCollider,
    UIMipMap,
    NoUIMipMap,
    FileOperation,
    UIAtlas,
    SceneAudioListener,
    UIBBCode
};
BOOST_DESCRIBE_ENUM(PathType, UIBoxCollider, UIMipMap, NoUIMipMap, FileOperation, UIAtlas, SceneAudioListener, UIBBCode)

/// FILE is a file without an ending, ALL any file.
enum class ExtensionType : std::int32_t { PNG, JPG, PREFAB, FILE, ALL, SCENE };
BOOST_DESCRIBE_ENUM(ExtensionType, PNG, JPG, PREFAB, FILE, ALL, SCENE)

struct PathTypeData {
    PathType CurPathType = PathType::UIBoxCollider;
    BOOST_DESCRIBE_CLASS(PathTypeData, (), (CurPathType), (), ())
};

struct ExtensionData {
    ExtensionType CurExtensionType = ExtensionType::PNG;
    std::vector<PathTypeData> PathTypeDataList;
    BOOST_DESCRIBE_CLASS(ExtensionData, (), (CurExtensionType, PathTypeDataList), (), ())
};

/// A rule for files.
struct CheckPathData {
    std::vector<std::shared_ptr<engine::Asset>> PathObject;
    std::vector<ExtensionData> ExtensionDataList;
    std::string CheckPath;
    /// The extension of the list for which this copy of the rule stands.
    ExtensionData AllowExtension;
    BOOST_DESCRIBE_CLASS(CheckPathData, (), (PathObject, ExtensionDataList, CheckPath, AllowExtension), (), ())
};

/// Copies a folder with all below it into the application's own, and looks at the names of the files.
class CopyFile2Local : public engine::Component {
public:
    std::string Path;
    /// Names may only have letters, digits and "_".
    bool CheckName = false;
    /// How many files were overwritten, and how many are new.
    int ChangeCount = 0, NoChangeCount = 0;
    std::vector<CheckPathData> AllSpecialPath;

    // The rules of AllSpecialPath by their kind.

    std::vector<CheckPathData> UIBoxColliderPath, UIMipMapPath, NoUIMipMapPath, FileOperationPaths, UIAtlasPath,
        SceneAudioListenerPath, UIBBCodePath;

    // Files to check. Every run begins with empty lists.

    std::vector<std::string> CheckBoxColliderPath, CheckUIAtlasPath, CheckSceneAudioListener, CheckUIBBCodePath;
    /// Only the last of these lists is checked: fill it, then call OnCheckAllPath.
    std::vector<CheckPathData> CheckTextureMipmapPath, CheckTextureNoMipmapPath, CheckFileValidityPaths;

    /// Copies `Path`.
    void OnClickCopy();
    /// Throws what the system says, after a log line.
    void CopyDirectory(std::string source, std::string destination);
    void OnCommitCheck(const std::vector<std::string>& paths);
    void OnCheckFile(std::string path);
    /// Logs the files of CheckFileValidityPaths whose ending is not the allowed one.
    void OnCheckAllPath();
    /// "Parent/…/Child"; the whole path, with "/" before it, when the parent is not above the child.
    static std::string OnFindParentPath(engine::Ref<engine::Node> parent, engine::Ref<engine::Node> child);

    // Tools call these, though there is nothing to check yet.

    void OnCheckTextureMipmap() {}
    void OnCheckStringPath() {}
    void OnInitEachPathNeedCheckPath() {}
    void OnCheckUISpriteAtlasOperation() {}
    void OnCheckSceneAudioListener() {}
    void OnCheckUILabelBBCode() {}
    void OnCheckBoxCollider() {}

private:
    void OnInit();
    void OnInitEachPathList();
    static CheckPathData OnCreateCheckPathData(const CheckPathData& rule, const ExtensionData& extension);
    void CopyFolder(const std::filesystem::path& source, const std::filesystem::path& destination,
                    const std::filesystem::path& target);
    void CopyFile(const std::filesystem::path& source, const std::filesystem::path& destination);

    BOOST_DESCRIBE_CLASS(CopyFile2Local, (Component),
                         (Path, CheckName, ChangeCount, NoChangeCount, AllSpecialPath, UIBoxColliderPath, UIMipMapPath,
                          NoUIMipMapPath, FileOperationPaths, UIAtlasPath, SceneAudioListenerPath, UIBBCodePath,
                          CheckBoxColliderPath, CheckUIAtlasPath, CheckSceneAudioListener, CheckUIBBCodePath,
                          CheckTextureMipmapPath, CheckTextureNoMipmapPath, CheckFileValidityPaths, OnClickCopy,
                          CopyDirectory, OnCheckFile, OnCheckAllPath, OnFindParentPath, OnCheckTextureMipmap,
                          OnCheckStringPath, OnInitEachPathNeedCheckPath, OnCheckUISpriteAtlasOperation,
                          OnCheckSceneAudioListener, OnCheckUILabelBBCode, OnCheckBoxCollider),
                         (), ())
};

}  // namespace client
