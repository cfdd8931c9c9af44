#pragma once
#include <memory>
#include <string>

#include "host/base/Type.h"

namespace host {
class AssetRequest;
class Object;
}  // namespace host

namespace Velkin::Resources::Standard {

// A bundle as the resource manager uses it.
class IAssetBundle {
 public:
  virtual ~IAssetBundle() = default;
  virtual bool IsOpen() const = 0;
  // Throw where the bundle isn't open. A load that fails gives none.
  virtual std::shared_ptr<host::AssetRequest> LoadAsset(const std::string& name, const Type& type, int priority) = 0;
  virtual host::Object* LoadAssetSync(const std::string& name, const Type& type) = 0;
  // Ends one asset, unless others use it.
  virtual void UnloadAsset(const std::string& name) = 0;
  virtual void Unload(bool withAssets) = 0;
};

}  // namespace Velkin::Resources::Standard
