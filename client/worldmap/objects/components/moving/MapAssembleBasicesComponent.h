/*
 * Copies a convoy's currencies out of a message and keeps their total beside them. SetCurrencyList
 * replaces list and sum together, so the two agree.
 */
#pragma once
#include <string>
#include <vector>

#include "host/base/Numbers.h"
#include "messages/game/basics.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// What a convoy carries to another player.
class MapAssembleBasicesComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  struct Currency {
    std::string Id;
    int64_t Count = 0;
  };

  float TaxRate = 0;
  int32_t TarPlayeId = 0;
  const std::vector<Currency>& CurrencyList() const { return currencies_; }
  int64_t CurCurrencyCnt() const { return sum_; }
  void SetCurrencyList(Message::List<Message::CurrencyMsg*> list) {
    currencies_.clear();
    sum_ = 0;
    for (auto* currency : list) {
      currencies_.push_back({std::string(currency->Id()), currency->Count()});
      // Counts of different currencies are added as plain numbers: 100 of one and 50 of another
      // give 150.
      sum_ = host::WrapAdd(sum_, currency->Count());
    }
  }
  void Clear() override {
    TaxRate = 0;
    TarPlayeId = 0;
    currencies_.clear();
    sum_ = 0;
  }

 private:
  std::vector<Currency> currencies_;
  int64_t sum_ = 0;
};

}  // namespace SlgGame
