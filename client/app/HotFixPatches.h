#pragma once

namespace SlgGame {

// Small corrections of the game's own code, between two versions of the application: files NAME.patch.bytes in the patch
// folder, each signed (SignedCode.h) as Patch/NAME. A patch is a shared object; on loading it puts its
// functions into the game's hooks, and takes them out in `extern "C" void Unpatch()`.
class HotFixPatches {
 public:
  // Takes out what is there, then loads what the folder holds now.
  static void Load();
  static void Unload();
};

}  // namespace SlgGame
