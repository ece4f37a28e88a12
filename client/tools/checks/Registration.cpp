#include "client/tools/checks/Registration.h"

#include "client/tools/checks/CopyFile2Local.h"
#include "client/tools/checks/DrewBoxColliderEditor.h"
#include "client/tools/checks/EffectQueue.h"
#include "client/tools/checks/LineTool.h"
#include "client/tools/checks/MouthEditor.h"
#include "client/tools/checks/ParticleCheckReport.h"
#include "client/tools/checks/ParticleTotal.h"
#include "client/tools/checks/ReferenceTool.h"
#include "client/tools/checks/TexturePostSetting.h"
#include "client/tools/checks/Visual.h"
#include "engine/animate/Animator.h"
#include "engine/asset/AssetKinds.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/Node.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"

namespace client {

void RegisterChecks(engine::Types& types) {
    types.Add<ParticleRecord>("ParticleRecord");
    types.Add<ParticleCheckReport>("ParticleCheckReport");
    types.Add<EffectQueue>("EffectQueue");
    types.Add<ParticleTotal>("ParticleTotal");
    types.Add<ParticleCount>("ParticleCount");
    types.Add<ReferenceTool>("ReferenceTool");
    types.Add<PathType>("PathType");
    types.Add<ExtensionType>("ExtensionType");
    types.Add<PathTypeData>("PathTypeData");
    types.Add<ExtensionData>("ExtensionData");
    types.Add<CheckPathData>("CheckPathData");
    types.Add<CopyFile2Local>("CopyFile2Local");
    types.Add<TextureImporterFormatSimp>("TextureImporterFormatSimp");
    types.Add<MaxSize>("MaxSize");
    types.Add<FormatSetting>("FormatSetting");
    types.Add<TexturePostSetting>("TexturePostSetting");
    types.Add<LineTool>("LineTool");
    types.Add<DrewBoxColliderEditor>("DrewBoxColliderEditor");
    types.Add<AnimatorActionData>("AnimatorActionData");
    types.Add<MouthEditor>("MouthEditor");
    types.Add<Visual>("Visual");
}

}  // namespace client
