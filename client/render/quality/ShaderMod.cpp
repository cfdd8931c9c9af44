/*
 * Compiles shader variant collections list by list within a time limit. ShaderMod loads the
 * control asset when it is first needed and passes the call on to it. The asset walks the chosen
 * list and notes in warmedList what it has handled, so a repeated call with the same index gets
 * further down the list. GetShader stands apart from this and loads a single shader
 * asynchronously.
 */
#include "render/quality/ShaderMod.h"

#include "engine/core/D.h"
#include "facade/Assets.h"
#include "host/base/Clock.h"
#include "host/draw/shaders/ShaderVariantCollection.h"
#include "resources/TheResources.h"
#include "util/D2.h"

using host::Clock;
using SlgGame::D2;
using Velkin::Resources::TheResources;
using VlkGame::D;

namespace {

int MillisecondsSince(double start) { return int((Clock::RealTimeNow() - start) * 1000); }

// The collection stays loaded: its shaders would go with it, and what was compiled with them.
void WarmUpCollection(const std::string& name) {
  // HasAsset is asked first, so a name that the content lacks ends in the log line below and
  // doesn't reach GetAssetSync.
  auto* collection = TheResources() && TheResources()->HasAsset(name)
                         ? TheResources()->GetAssetSync<host::ShaderVariantCollection>(name)
                         : nullptr;
  if (!collection) return D::Error("[ShaderVariantLoadControl.WarmUp] can't load {0}", name);
  D2::LogImportant("预热文件 : " + name);
  collection->WarmUp();
}

}  // namespace

REGISTER(ShaderVariantLoadControl);

auto ShaderVariantLoadControl::ListAt(int index) const -> const LoadConfig* {
  // A negative index becomes a huge size_t, so one comparison refuses both ends of the range.
  if (size_t(index) < loadList.size()) return &loadList[size_t(index)];
  D::Error("[ShaderVariantLoadControl] there is no list {0}", index);
  return nullptr;
}

int ShaderVariantLoadControl::GetWarmUpThreshold(int index) const {
  const LoadConfig* config = ListAt(index);
  // For a list of 5 names, a threshold of 3 gives 3 and one of 0 gives 5. A missing list gives 0.
  return !config ? 0 : config->warmUpThreshold ? config->warmUpThreshold : int(config->list.size());
}

int ShaderVariantLoadControl::WarmUp(int index, float maxTime) {
  const LoadConfig* config = ListAt(index);
  if (!config) return 0;
  const std::vector<std::string>& names = config->list;
  double start = Clock::RealTimeNow(), elapsed = 0;
  size_t done = 0;
  while (done < names.size()) {
    const std::string& name = names[done++];
    // The name is noted before it is loaded, so one that can't be loaded is tried and logged once.
    // Names handled earlier are counted but skip the time check: if a first call stopped after 2
    // of 4, the second passes those two and starts compiling at the third.
    if (!warmedList.insert(name).second) continue;
    WarmUpCollection(name);
    elapsed = Clock::RealTimeNow() - start;
    // Time is checked only after a compilation, so a maxTime of 0 still lets one through, and a
    // long one can overrun the limit.
    if (elapsed >= maxTime) break;
  }
  // An empty list takes this branch. The other is reached only through the break, so done is at
  // least 1 there and names[done - 1] exists.
  if (done == names.size()) D2::LogImportant(Format("变体预热完毕 列表:{0}", index));
  else D2::LogImportant(Format("变体预热已预热到{0}/{1} {2} {3}", done, names.size(), names[done - 1], float(elapsed)));
  return int(done);
}

namespace SlgGame {

ShaderMod& ShaderMod::Inst() {
  static auto* inst = new ShaderMod;
  return *inst;
}

bool ShaderMod::LoadControl() {
  using Facade::Assets;
  static const std::string name = "ShaderVariantLoadControl.asset";
  if (control) return true;
  // Without a control it has to be loaded anew, and the next warm-up marks the bundle as
  // persistent again.
  keepsBundle_ = false;
  // An asset of another type becomes null in the cast and is logged like a missing one.
  if (Assets::HasAsset && Assets::HasAsset(name)) control = dynamic_cast<ShaderVariantLoadControl*>(Assets::GetAssetSync(name));
  if (!control) D::Error("[ShaderMod] can't load {0}", name);
  return bool(control);
}

int ShaderMod::WarmUp(int index, float timeout) {
  double start = Clock::RealTimeNow();
  if (!LoadControl()) return 0;
  D2::LogImportant(Format("Get Zarn ShaderVariants Time : {0}", MillisecondsSince(start)));
  start = Clock::RealTimeNow();
  int done = control->WarmUp(index, timeout);
  D2::LogImportant(Format("Zarn Shader WarmUp Time : {0}", MillisecondsSince(start)));
  if (!std::exchange(keepsBundle_, true)) TheResources()->SetAssetBundlePersistent(ShaderBundle);
  return done;
}

int ShaderMod::GetTotalWarmUpCount(int index) { return LoadControl() ? control->GetWarmUpThreshold(index) : 0; }

void ShaderMod::GetShader(const std::string& shaderFileName, Func<void, host::Object*> callBack) {
  // The name and the callback are captured by value, because the answer can come after GetShader
  // has returned.
  auto loaded = [=](const std::string& name, host::Object* shader) {
    if (name != shaderFileName) return;
    if (!shader) D::Error("Shader Can't Load, Please Check!  -- " + shaderFileName);
    else if (callBack) callBack(shader);
  };
  Facade::Assets::GetAsset(shaderFileName, loaded, Velkin::Resources::LoadPriority::MostPrior);
}

}  // namespace SlgGame
