/*
 * Pairs names with objects in two lists that stored data fills, for lookup by name.
 */
#pragma once
#include <string>
#include <vector>

#include "host/objects/GameObject.h"

// The objects that a timeline's tracks know by name.
class TimelineBindInfo : public host::Component {
  DESCRIBE(TimelineBindInfo, host::Component)

 public:
  // Entry i names entry i of BindGameobjects; with unequal lengths no lookup succeeds.
  std::vector<std::string> BindGameobjectNames;
  std::vector<Ref<host::GameObject>> BindGameobjects;

  host::GameObject* GetBindingGameObject(std::string_view key) const;
  void Fields(host::FieldList& f) override {
    f("BindGameobjectNames", BindGameobjectNames);
    f("BindGameobjects", BindGameobjects);
  }
};
