#pragma once
#include <string>
#include <vector>

#include "host/objects/Component.h"

namespace SlgGame {

// Shows the text of a key on the text components of its object, always in the player's language.
class LocalizationLabel : public host::Component {
  DESCRIBE(LocalizationLabel, host::Component)

 public:
  std::string languageKey;
  std::vector<std::string> languageParma;  // what stands in the places {0}, {1}...

  void SetTextValue(std::string key, std::vector<std::string> parma);
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;

 private:
  void Refresh();
};

}  // namespace SlgGame
