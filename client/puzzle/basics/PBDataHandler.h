#pragma once
#include <type_traits>

#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

// Keeps the record of the level file, or the config row, that an object was built from. It is shared and only read.
template <class TPBData>
class PBDataHandler {
 public:
  virtual ~PBDataHandler() = default;
  virtual TPBData* Data() const { return std::to_address(data_); }

 protected:
  explicit PBDataHandler(TPBData* data) : data_(data) {}

 private:
  // Rows last as long as the game does.
  std::conditional_t<std::is_base_of_v<SlgGame::LinkConfig::MessageBase, TPBData>, Held<TPBData>, TPBData*> data_;
};

}  // namespace Assets::AOTAssembly::Game::Link
