/*
 * Plain records that say which files to check and for what. A CheckPathData joins assets and a
 * path with a list of ExtensionData, and each of these pairs one kind of file with the checks in
 * its list. The Boost.Describe macros let generic code walk the members and enumerators by name.
 */
#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Asset.h"

namespace client {

/// What the tool that checks an author's files looks at, and for what.
enum class ExtensionType : std::int32_t { PNG, JPG, PREFAB, FILE, ALL, SCENE };
// An enumerator that is missing from this list still compiles but is invisible to code that walks
// the description.
BOOST_DESCRIBE_ENUM(ExtensionType, PNG, JPG, PREFAB, FILE, ALL, SCENE)

enum class PathType : std::int32_t {
    // Values follow the order, from 0 here to 6 for UIBBCode, so inserting one in the middle
    // renumbers those after it.
    UIBoxCollider,
    UIMipMap,
    NoUIMipMap,
    FileOperation,
    UIAtlas,
    SceneAudioListener,
    UIBBCode
};
BOOST_DESCRIBE_ENUM(PathType, UIBoxCollider, UIMipMap, NoUIMipMap, FileOperation, UIAtlas, SceneAudioListener, UIBBCode)

struct PathTypeData {
    PathType CurPathType = PathType::UIBoxCollider;
    BOOST_DESCRIBE_CLASS(PathTypeData, (), (CurPathType), (), ())
};

struct ExtensionData {
    ExtensionType CurExtensionType = ExtensionType::PNG;
    std::vector<PathTypeData> PathTypeDataList;
    BOOST_DESCRIBE_CLASS(ExtensionData, (), (CurExtensionType, PathTypeDataList), (), ())
};

struct CheckPathData {
    std::vector<std::shared_ptr<engine::Asset>> PathObject;
    std::vector<ExtensionData> ExtensionDataList;
    std::string CheckPath;
    ExtensionData AllowExtension;
    BOOST_DESCRIBE_CLASS(CheckPathData, (), (PathObject, ExtensionDataList, CheckPath, AllowExtension), (), ())
};

}  // namespace client
