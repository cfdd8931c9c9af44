#pragma once
// One asset that a widget loads by name. Each request is given back once, under its own name: by Release where it was
// accepted, and on arrival where nobody wants it any more.
//
//   font_.name = "Title.ttf", font_.Begin();
//   font_.Request<host::Object>({this, &Label::OnGetFont}, priority);
//   void OnGetFont(const std::string& name, host::Object* asset) { if (font_.Accept(*this, name, asset)) Show(font_.result); }
#include <string>

#include "host/base/Action.h"
#include "host/objects/Object.h"

namespace host {
class Sprite;
}
namespace Velkin::Resources {
enum class LoadPriority : int32_t;
}

namespace VkGUI {

class LazyLoadState {
 public:
  template <class Asset>
  using Got = Func<void, const std::string&, Asset*>;

  std::string name;
  bool loading = true;  // it is wanted and hasn't come
  bool dirty = true;    // it has to be asked for
  bool loaded = false;  // it holds a reference
  bool lost = false;    // it didn't come; a scene that ends takes all loads with it

  void Begin() { loading = dirty = true; }
  void End() {
    loaded = true;
    loading = false;
  }
  void Stop() { loading = dirty = lost = false; }
  void Renew() {  // in a new scene
    if (std::exchange(lost, false)) Begin();
  }

  // For host::Object or host::Sprite. With `sync` the answer comes before this returns. Without the hook for it, it stays dirty.
  template <class Asset>
  void Request(Got<Asset> got, Velkin::Resources::LoadPriority priority, bool sync = false);

 protected:
  bool Take(const host::Object& user, const std::string& arrived, const host::Object* asset, const host::Type& kind);
  bool GiveBack();
};

template <class T>
class LazyLoadInfo : public LazyLoadState {
 public:
  Ref<T> result;  // none also while it holds an asset of another kind

  // True where this was waited for and is held from now on. What is missing or of another kind is logged.
  bool Accept(const host::Object& user, const std::string& arrived, host::Object* asset) {
    if (!Take(user, arrived, asset, TypeOf<T>())) return false;
    result = dynamic_cast<T*>(asset);
    return true;
  }
  // Ends the wait or gives back what it holds; true for the latter.
  bool Release() {
    result = nullptr;
    return GiveBack();
  }
};

}  // namespace VkGUI
