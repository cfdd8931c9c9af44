#pragma once
// What a PreloadPack can hold.
#include <any>
#include <string>

#include "host/base/Action.h"
#include "resources/ObjectResource.h"

namespace host {
class Sprite;
}

namespace SlgGame::Preload {

class IPreloadItem : public host::Tracked {
 public:
  using ResStatus = Velkin::Resources::ResStatus;
  virtual ~IPreloadItem() = default;

  ResStatus State = ResStatus::NONE;
  float StartLoadTime = 0;  // of game time

  // Others are begun one after the other, as far as the frame's time allows.
  virtual bool IsAsync() const { return true; }
  void Load();
  void Release();
  virtual void UpdateLoading() {}
  virtual void OnLoaded() { State = ResStatus::OK; }

 protected:
  virtual void DoLoad() = 0;
  virtual void DoRelease() {}
};

// An asset, kept loaded until the pack lets go of it.
class PreloadAsset : public IPreloadItem {
 public:
  explicit PreloadAsset(std::string name = {}) : Name(std::move(name)) {}
  ~PreloadAsset() override { Release(); }
  std::string Name;

 protected:
  void DoLoad() override;
  void DoRelease() override;
  template <class T>
  void Get();

 private:
  Ref<host::Object> held_;
};

class PreloadSprite : public PreloadAsset {
 public:
  using PreloadAsset::PreloadAsset;

 protected:
  void DoLoad() override;
};

// A spare instance for the first who asks for one.
class PreloadInstantiateAsset : public IPreloadItem {
 public:
  explicit PreloadInstantiateAsset(std::string name = {}) : Name(std::move(name)) {}
  std::string Name;

 protected:
  void DoLoad() override;
};

// A screen's class. How its fields are bound is compiled in, so that this step is over as soon as it is taken.
class PreloadUILogic : public IPreloadItem {
 public:
  explicit PreloadUILogic(std::string name = {}) : Name(std::move(name)) {}
  std::string Name;
  bool IsAsync() const override { return false; }

 protected:
  void DoLoad() override { OnLoaded(); }
};

class PreloadCustomAction : public IPreloadItem {
 public:
  explicit PreloadCustomAction(Func<void> action = {}) : CustomAction(std::move(action)) {}
  Func<void> CustomAction;
  bool IsAsync() const override { return false; }

 protected:
  void DoLoad() override;
};

// Opens a screen behind the scenes, so that it shows at once when the player wants it.
class PreloadUIInitAndShow : public IPreloadItem {
 public:
  PreloadUIInitAndShow(std::string name, std::any onshowParm, bool callOnshow)
      : Name(std::move(name)), OnShowParam(std::move(onshowParm)), CallOnShow(callOnshow) {}
  std::string Name;
  std::any OnShowParam;
  bool CallOnShow;
  bool IsAsync() const override { return false; }
  void UpdateLoading() override;

 protected:
  void DoLoad() override;
};

}  // namespace SlgGame::Preload
