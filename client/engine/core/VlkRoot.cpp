/*
 * Hands each pass to the modules first and then to the application, which is held back until all
 * modules are ready. Start only asks them to initialize; Update polls them and sets the flag that
 * opens all three passes to the application. OnDestroy closes them again, while later passes would
 * still reach the modules.
 */
#include "engine/core/VlkRoot.h"

#include "engine/core/SingleThreadSynchronizationContext.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/MainThread.h"
#include "host/base/Profiler.h"

namespace Velkin {

IApplication::~IApplication() {
  // Another application may have been started since; that one must stay.
  if (VlkRoot* root = VlkRoot::Instance(); root->app_ == this) root->app_ = nullptr;
}

VlkRoot* VlkRoot::Instance() {
  // Never deleted, so an application that is destroyed late can still reach it.
  static auto* root = new VlkRoot;
  return root;
}

VlkRoot& VlkRoot::AddComponent(std::unique_ptr<EngineModule> module) {
  modules_.AddComponent(std::move(module));
  return *this;
}

void VlkRoot::Start(IApplication* app) {
  app_ = app;
  initializing_ = true;
  initialized_ = false;
  host::MainThread::Adopt();
  modules_.ForEach([](EngineModule& module) { module.OnInitialize(); });
}

bool VlkRoot::AllReady() const {
  for (int i = 0; i < modules_.ComponentCount(); ++i)
    if (!modules_[i]->Initialized()) return false;
  return true;
}

void VlkRoot::Update() {
  try {
    modules_.ForEach([](EngineModule& module) {
      host::Profiled stretch(typeid(module));
      module.Update();
    });
    Tasks::SingleThreadSynchronizationContext::Instance().Update();
    if (initializing_ && AllReady()) {
      // The flags change before the call: if OnEngineReady throws, it isn't repeated, and the
      // application's updates begin with the next frame.
      initializing_ = false;
      initialized_ = true;
      app_->OnEngineReady();
    }
    if (initialized_) app_->Update();
  } catch (...) {
    LogError("VlkRoot Update Error " + host::ExceptionText());
  }
}

void VlkRoot::LateUpdate() {
  modules_.ForEach([](EngineModule& module) {
    host::Profiled stretch(typeid(module));
    module.LateUpdate();
  });
  if (initialized_) app_->LateUpdate();
}

void VlkRoot::FixedUpdate() {
  modules_.ForEach([](EngineModule& module) { module.FixedUpdate(); });
  if (initialized_) app_->FixedUpdate();
}

void VlkRoot::OnDestroy() {
  modules_.ForEach([](EngineModule& module) { module.OnDestroy(); });
  initialized_ = false;
}

void VlkRoot::LogError(const std::string& format, const IApplication::Texts& param) {
  if (app_) return app_->DoLogError(format, param);
  const std::vector<host::FormatArg> args(param.begin(), param.end());
  // Without parameters the text is written as it is, not read as a format.
  host::Console::Write(host::LogType::Error, args.empty() ? format : host::FormatList(format, args));
}

}  // namespace Velkin
