/*
 * Derives the folders of the tables from the folder of a project, and builds the paths of files in
 * them. SetDataPath has to come first, as the paths rest on what it stores.
 */
#include "client/editortables/TalbeHelper.h"

#include <filesystem>

namespace client::DataTableEditor {

void TalbeHelper::SetDataPath(const std::string& folder) {
    // Links stay: a folder "Client" may be one.
    mDataPath = std::filesystem::absolute(folder).lexically_normal().generic_string();
    while (mDataPath.ends_with('/')) mDataPath.pop_back();
    // Two levels up: for "/work/Client/Main" this lies below "/work/Public".
    Path = mDataPath + "/../../Public/数据编辑器/Config/";
    Path1 = mDataPath + "/Res/Table/";
    Path2 = mDataPath + "/TarvoEngine/NoBuild/Table/";
}

std::string TalbeHelper::GetCreateTimelineLoadPath(const std::string& name) {
    // The first "/Client/" counts: "/work/Client/Main" gives "/work/CreateTimelineTable". A
    // project folder that is itself named Client does not match, since its last slash was cut.
    const auto end = mDataPath.find("/Client/");
    if (end == mDataPath.npos) return "";
    const std::string folder = mDataPath.substr(0, end) + "/CreateTimelineTable";
    return name.empty() ? folder : folder + "/" + name + ".txt";
}

std::string TalbeHelper::GetPath(TableFolder folder, const std::string& name) {
    switch (folder) {
        case TableFolder::Config:
            return GetLoadPath(name);
        case TableFolder::Game:
            return GetCharModelLoadPath(name);
        case TableFolder::NoBuild:
            return GetNoBuildLoadPath(name);
        case TableFolder::CreateTimeline:
            return GetCreateTimelineLoadPath(name);
    }
    return "";
}

}  // namespace client::DataTableEditor
