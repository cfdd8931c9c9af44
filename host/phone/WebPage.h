#pragma once
#include <optional>
#include <string>

#include "host/draw/Camera.h"
#include "host/objects/Component.h"

namespace host {

// A web page over the game. No browser comes with us: a page that shows is a line in the log.
class WebPage : public Component {
  DESCRIBE(WebPage, Component)

 public:
  struct View {
    bool visible = true;
  };

  std::string url;
  Ref<Camera> camera;
  int baseWidth = 0, baseHeight = 0;
  std::optional<View> view;  // from its start on

  void Fields(FieldList& f) override;

 protected:
  unsigned Passes() const override { return kUpdate; }
  void Start() override { view = View{}; }
  void Update() override;
  void OnDisable() override { shown_.clear(); }

 private:
  std::string shown_;
};

}  // namespace host
