/*
 * Copies a folder tree over the application's folder and checks file names and endings, reporting
 * what it finds only in the log. OnClickCopy empties the lists, sorts the rules into them, copies
 * and then checks endings. OnCommitCheck takes the same steps for given paths, but copies nothing.
 * The lists and counters are members, so each run has to reset them first.
 */
#include "client/tools/checks/CopyFile2Local.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/text/Characters.h"

namespace client {
namespace {

namespace fs = std::filesystem;

// Ties a path type to the member list that takes its rules, so that clearing and filling can loop
// over one table. Rules of a type without an entry here are put in no list.
struct RuleList {
    PathType type;
    std::vector<CheckPathData> CopyFile2Local::*rules;
};
const RuleList ruleLists[] = {
    {PathType::UIBoxCollider, &CopyFile2Local::UIBoxColliderPath},
    {PathType::UIMipMap, &CopyFile2Local::UIMipMapPath},
    {PathType::NoUIMipMap, &CopyFile2Local::NoUIMipMapPath},
    {PathType::FileOperation, &CopyFile2Local::FileOperationPaths},
    {PathType::UIAtlas, &CopyFile2Local::UIAtlasPath},
    {PathType::SceneAudioListener, &CopyFile2Local::SceneAudioListenerPath},
    {PathType::UIBBCode, &CopyFile2Local::UIBBCodePath},
};

/// The endings by ExtensionType; any will do for ALL.
const char* const AllExtension[] = {".png", ".jpg", ".prefab", "", nullptr, ".scene"};

bool IsWord(const std::string& text) {
    // Steps by whole characters, as one may take several bytes. An empty text passes.
    for (std::size_t i = 0; i < text.size();) {
        const auto [code, length] = engine::CharacterAt(text, i);
        if (code != '_' && !(code >= '0' && code <= '9') && !engine::IsLetter(code)) return false;
        i += length;
    }
    return true;
}

}  // namespace

void CopyFile2Local::OnInit() {
    for (const RuleList& list : ruleLists) (this->*list.rules).clear();
    for (auto* paths : {&CheckBoxColliderPath, &CheckUIAtlasPath, &CheckSceneAudioListener, &CheckUIBBCodePath})
        paths->clear();
    for (auto* paths : {&CheckTextureMipmapPath, &CheckTextureNoMipmapPath, &CheckFileValidityPaths}) paths->clear();
}

// A rule is added once for each matching pair of extension and path type, so two extensions that
// both name UIAtlas give two entries in UIAtlasPath. Each entry carries just its own extension.
void CopyFile2Local::OnInitEachPathList() {
    for (const CheckPathData& rule : AllSpecialPath)
        for (const ExtensionData& extension : rule.ExtensionDataList)
            for (const PathTypeData& path : extension.PathTypeDataList)
                for (const RuleList& list : ruleLists)
                    if (list.type == path.CurPathType)
                        (this->*list.rules).push_back(OnCreateCheckPathData(rule, extension));
}

CheckPathData CopyFile2Local::OnCreateCheckPathData(const CheckPathData& rule, const ExtensionData& extension) {
    return {.PathObject = rule.PathObject, .CheckPath = rule.CheckPath, .AllowExtension = extension};
}

void CopyFile2Local::OnClickCopy() {
    OnInit();
    engine::LogInfo("CopyDirectory Begin ");
    ChangeCount = NoChangeCount = 0;
    OnInitEachPathList();
    CopyDirectory(Path, engine::AppFolders().application.string());
    engine::LogInfo("修改文件数 = " + std::to_string(ChangeCount));
    engine::LogInfo("新增文件数 = " + std::to_string(NoChangeCount));
    OnCheckAllPath();
    engine::LogInfo("CopyDirectory End ");
}

void CopyFile2Local::CopyDirectory(std::string source, std::string destination) {
    if (source.empty()) return engine::LogError("源目录没有填写！！！！");
    try {
        // The destination is passed twice: the first grows with each subfolder, the second stays
        // the root for the check against copying into itself.
        CopyFolder(fs::absolute(source), destination, destination);
    } catch (const std::exception& error) {
        engine::LogError(error.what());
        // Thrown on, so that OnClickCopy stops before its totals and checks. An empty source only
        // logs an error, and the checks still run.
        throw;
    }
}

void CopyFile2Local::CopyFolder(const fs::path& source, const fs::path& destination, const fs::path& target) {
    // The target may lie in the source, and would then be copied into itself for ever.
    std::error_code isMissing;
    // With the error code a target that does not exist yet counts as different instead of
    // throwing.
    if (fs::equivalent(source, target, isMissing)) return;
    fs::create_directories(destination);
    for (const fs::directory_entry& entry : fs::directory_iterator(source)) {
        const fs::path place = destination / entry.path().filename();
        if (entry.is_directory())
            CopyFolder(entry.path(), place, target);
        else
            CopyFile(entry.path(), place);
    }
}

void CopyFile2Local::CopyFile(const fs::path& source, const fs::path& destination) {
    // Has to be asked before the copy, which creates the file. NoChangeCount counts new files, and
    // ChangeCount those that are overwritten, even with equal content.
    const bool isNew = !fs::exists(destination);
    ++(isNew ? NoChangeCount : ChangeCount);
    engine::LogInfo("源目录:" + source.string() + (isNew ? "   新增到:" : "    修改:") + destination.string());
    fs::copy_file(source, destination, fs::copy_options::overwrite_existing);
    OnCheckFile(destination.string());
}

void CopyFile2Local::OnCheckFile(std::string path) {
    const std::string name = fs::path(path).filename().string();
    // Only the last ending is cut off: "ui_main.prefab" is tested as "ui_main" and passes, while
    // "a.b.png" leaves "a.b" and is reported for its dot.
    if (CheckName && !IsWord(name.substr(0, name.rfind('.')))) engine::LogInfo("文件名不符合规则: " + path);
}

void CopyFile2Local::OnCommitCheck(const std::vector<std::string>& paths) {
    OnInit();
    OnInitEachPathList();
    for (const std::string& path : paths) OnCheckFile(path);
    OnCheckAllPath();
}

void CopyFile2Local::OnCheckAllPath() {
    for (const CheckPathData& file : CheckFileValidityPaths) {
        // The enum's value is the index, so the table must keep its order. Null allows any ending,
        // and an empty text only files without one.
        const char* allowed = AllExtension[static_cast<int>(file.AllowExtension.CurExtensionType)];
        if (allowed && fs::path(file.CheckPath).extension() != allowed)
            engine::LogInfo("不符合文件夹要求格式:" + file.CheckPath);
    }
}

std::string CopyFile2Local::OnFindParentPath(engine::Ref<engine::Node> parent, engine::Ref<engine::Node> child) {
    std::string path = "/" + child->Name();
    // For a Label in Panel in Root, the path grows from "/Label" to "/Panel/Label" and ends as
    // "Root/Panel/Label". If the parent is not met, it runs up to the topmost node and keeps its
    // leading slash.
    for (auto above = child->Parent(); above; above = above->Parent()) {
        if (above == parent) return above->Name() + path;
        path = "/" + above->Name() + path;
    }
    return path;
}

}  // namespace client
