/*
 * Turns a row of Model_Effect into a call of EffectMgr: the row gives the template's name and the
 * time, and in some overloads the size. It keeps no state of its own, so its handles are the
 * manager's and stopping or hiding goes straight there.
 */
#include "render/effects/EffectMod.h"

#include "config/tables/TableModel_Effect.h"
#include "engine/core/D.h"
#include "render/effects/EffectMgr.h"

using Zarn::Effect::EffectMgr;

namespace SlgGame {
namespace {

using Row = TableMain::TableModel_Effect;

// None also for one that names no effect.
auto RowOf(int effectId) {
  // An unknown id gives null without a message; a row with an empty name is reported first.
  auto row = Row::Get(effectId);
  if (row && std::string_view(row->EffectName).empty()) {
    VlkGame::D::Error("[EffectMod] Model_Effect {0} names no effect", effectId);
    row = nullptr;
  }
  return row;
}

// With ModelScale 4, size 0 gives 4 and size 2 stays 2. Without a positive ModelScale the size
// passes as it is, even 0.
float ScaleOf(const Row& row, float size) { return row.ModelScale > 0 && size <= 0 ? row.ModelScale : size; }

}  // namespace

EffectMod& EffectMod::Inst() {
  static EffectMod inst;
  return inst;
}

auto EffectMod::PlayEffectHandler(int effectId, host::Transform* parent, const Vec3& offset, float size) -> Handle {
  auto row = RowOf(effectId);
  if (!row) return nullptr;
  // An ExistTime of 1500 becomes 1.5 seconds, while 0 and below pass unchanged, as they choose a
  // mode in EffectObject::lifeTime.
  return EffectMgr::Inst().PlayEffectEx(std::string(row->EffectName), parent, {}, 0, offset, kUnturned, size,
                                        GetLifeTime(row->ExistTime));
}

auto EffectMod::PlayEffectHandler(int effectId, host::Transform* parent, const Vec3& offset, const Quat& rotation, float size)
    -> Handle {
  auto row = RowOf(effectId);
  if (!row) return nullptr;
  return EffectMgr::Inst().PlayEffectEx(std::string(row->EffectName), parent, {}, 0, offset, rotation, ScaleOf(*row, size),
                                        GetLifeTime(row->ExistTime));
}

// Nobody gets a handle, so an effect that loops ends at the first Update after its load.
void EffectMod::PlayEffect(int effectId, const Vec3& position, const Quat& rotation, float size) {
  if (auto row = RowOf(effectId))
    EffectMgr::Inst().PlayEffect(std::string(row->EffectName), nullptr, 0, {}, 0, position, rotation, ScaleOf(*row, size),
                                 GetLifeTime(row->ExistTime));
}

void EffectMod::UnPlayEffectHandler(const Handle& handle) { EffectMgr::Inst().StopEffect(handle); }
void EffectMod::PauseHideEffect(const Handle& handle) { EffectMgr::Inst().PauseHideEffect(handle); }
void EffectMod::ResumeShowEffect(const Handle& handle) { EffectMgr::Inst().ResumeShowEffect(handle); }

}  // namespace SlgGame
