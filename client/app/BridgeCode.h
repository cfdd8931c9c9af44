#pragma once

struct BridgeCode {
  // Adds the modules that the map's view brings along to the module manager.
  static void AddAOTInternalModule();
};
