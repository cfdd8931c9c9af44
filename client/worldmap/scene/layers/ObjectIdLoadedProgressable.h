#pragma once
#include "game/LoadProgress.h"

namespace SlgGame {

// Complete, for good, once the content of an object is loaded in its layer. Neither need exist yet.
class ObjectIdLoadedProgressable : public ILoadProgressable {
 public:
  ObjectIdLoadedProgressable(int64_t objId, int32_t layerId) : _objId(objId), _layerId(layerId) {}

  std::string Name() const override;
  bool IsLoaded() const override { return _isLoaded; }
  float Progress() const override { return _isLoaded ? 1 : 0; }
  void UpdateProgress() override;

 private:
  int64_t _objId;
  int32_t _layerId;
  bool _isLoaded = false;
};

}  // namespace SlgGame
