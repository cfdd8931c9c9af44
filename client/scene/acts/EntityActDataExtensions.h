#pragma once
#include <set>

#include "resources/IResourceManager.h"

namespace Velkin::Entities::Act {

// Loads acts, and what their steps need, before they are played. These always end: failures are logged.
struct EntityActDataExtensions {
  using Manager = Resources::IResourceManager*;

  static bool UseActDataCache;  // an idle run of each is made too

  static STTask<> PreloadAct(Manager rm, const std::string& actName);
  // Here the steps also prepare their idle run. It stops at the first act that fails.
  static STTask<> PreloadAct(Manager rm, const std::vector<std::string>& actNames);
  static void PreloadAct(Manager rm, Func<void> callback, const std::string& actName);
  static void PreloadAct(Manager rm, Func<void> callback, const std::vector<std::string>& actNames);
  static STTask<> PreloadAssets(Manager rm, const std::set<std::string>& assets);
};

}  // namespace Velkin::Entities::Act
