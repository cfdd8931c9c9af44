#pragma once
#include "host/entities/Query.h"

namespace host::entities {

// What all queries of one description share. The manager shows it each new archetype.
struct QueryState {
  EntityManager* manager;
  std::vector<QueryDesc> descs;
  std::vector<Archetype*> archetypes;
  std::vector<uint8_t> matches;  // by archetype index
  std::vector<Chunk*> gathered;  // of the parallel walk at hand

  void Consider(Archetype& archetype);
};

}  // namespace host::entities
