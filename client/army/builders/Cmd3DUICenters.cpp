/*
 * Builds the commands that create, update and destroy a widget of the 3D map, keyed by the id
 * passed in. Create copies the widget's own settings and then lets FillBand replace those that
 * depend on the map level. Update carries just the target and that band, so it suits a change of
 * level. The commands are returned, not posted.
 */
#include "army/builders/Cmd3DUICenters.h"

#include "army/commands/CommandCenter.h"
#include "host/objects/Transform.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/MapLodProfiles.h"

namespace SlgGame {

using namespace ECS::Zarn;

// For the map's present level.
static void FillBand(WidgetLodBand& band, const GameSceneUIBase& widget) {
  // Set before the early return, so that the command also tells when centring is off.
  band.ScaleAndOffset = widget.CanCenterOffset;
  auto* scene = Velkin::BigSceneFx::ActiveScene();
  if (!band.ScaleAndOffset || !scene) return;
  // Levels count from 1. Level 0 wraps round to a huge index, which fails each bounds test below
  // and leaves the band alone.
  auto level = size_t(scene->currentKnow.CurrentLod - 1);

  if (auto profile = Velkin::BigSceneFx::MapLodProfiles::Default; profile && !widget.OnlyCenterOffset && level < 4) {
    // Neighbouring entries bound a level: level 2 has index 1 and runs from Lod1_RelativeDist to
    // Lod2_RelativeDist.
    const float limits[] = {0, profile->Lod1_RelativeDist, profile->Lod2_RelativeDist, profile->Lod3_RelativeDist,
                            profile->Lod4_RelativeDist};
    band.MinDistance = limits[level];
    band.MaxDistance = limits[level + 1];
  }
  // A list too short for the level leaves both fields as they were.
  auto take = [&](std::span<const host::Vec2> byLevel, float& first, float& second) {
    if (level < byLevel.size()) {
      first = byLevel[level].x;
      second = byLevel[level].y;
    }
  };
  take(widget.Lod_Sizes, band.MinLodSize, band.MaxLodSize);
  take(widget.Lod_Height_Offsets, band.MinLHOffsetY, band.MaxLHOffsetY);
  take(widget.Offsets, band.OffsetX, band.OffsetZ);
}

Cmd3DUICreate* Cmd3DUICreateCenter::Create3DUICmd(int64_t id, host::Transform* trans, int32_t tid, GameSceneUIBase* uiBase) {
  auto* cmd = CommandCenter::GetCommand<Cmd3DUICreate>(id);
  cmd->transform = trans;
  cmd->targetId = tid;
  if (!uiBase) return cmd;
  if (tid == 0) cmd->TargetEntity = uiBase->FollowEntity;
  cmd->IsCanScale = uiBase->IsCanScale;
  cmd->InitDistance = uiBase->InitDistance;
  cmd->BaseY = uiBase->BaseY;
  cmd->MinDistance = uiBase->MinDistance;
  cmd->MaxDistance = uiBase->MaxDistance;
  cmd->MinScale = uiBase->MinScale;
  cmd->MaxScale = uiBase->MaxScale;
  cmd->AutoClose = uiBase->AutoClose;
  cmd->FollowOffset = uiBase->FollowOffset;
  // Must follow the copies above, since it may overwrite MinDistance and MaxDistance.
  FillBand(*cmd, *uiBase);
  return cmd;
}

Cmd3DUIUpdate* Cmd3DUIUpdateCenter::Update3DUICmd(int64_t id, int32_t tid, GameSceneUIBase* uiBase) {
  auto* cmd = CommandCenter::GetCommand<Cmd3DUIUpdate>(id);
  cmd->targetId = tid;
  if (uiBase) FillBand(*cmd, *uiBase);
  return cmd;
}

Cmd3DUIDestroy* Cmd3DUIDestroyCenter::Destroy3DUICmd(int64_t id, host::Transform* trans) {
  auto* cmd = CommandCenter::GetCommand<Cmd3DUIDestroy>(id);
  cmd->Trans = trans;
  return cmd;
}

}  // namespace SlgGame
