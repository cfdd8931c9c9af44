/*
 * Lets callers catch database failures apart from other runtime errors.
 */
#pragma once
#include <stdexcept>

namespace ZSqlite {

class SqliteException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

}  // namespace ZSqlite
