#pragma once
#include <memory>
#include <string_view>

#include "host/assets/LoadRequest.h"

namespace host {

class Scene;

// Loads a scene of an open bundle. Unless it is additive it takes the place of all scenes but the kept one, as soon as it
// is ready. Scene::Loaded tells when its objects stand. Main thread only.
class SceneRequest : public LoadRequest {
 public:
  // By the name of its file without extension. Fails, with an error in the log, where no open bundle has it.
  static std::shared_ptr<SceneRequest> Load(std::string_view name, bool additive = false);

  // None while it loads and after a failure.
  virtual host::Scene* Scene() const = 0;
};

}  // namespace host
