#pragma once
#include <map>

#include "host/draw/Renderer.h"

// Which renderer of a ready-made mini-map draws which city or region.
class MiniMapBinding : public host::Component {
  DESCRIBE(MiniMapBinding, host::Component)

 public:
  struct BindingItem {
    std::string key;
    Ref<host::Renderer> renderer;
    void Fields(host::FieldList& f) {
      f("key", key);
      f("renderer", renderer);
    }
  };
  std::vector<BindingItem> Bindings;

  void SetBinding(const std::string& id, host::Renderer* renderer);  // a key keeps its first one
  // None for an unknown key. It knows the bindings that there were when it was first asked.
  const BindingItem* GetBindingItem(std::string_view key);
  void Fields(host::FieldList& f) override { f("Bindings", Bindings); }

 private:
  bool _isInited = false;
  std::map<std::string, BindingItem, std::less<>> BindDic;
};
