#pragma once
// Sets the fields of a component or data asset from JSON. Wrong values and names that no field has are errors in the
// log; the field keeps its value and the rest is read.
#include "host/assets/Json.h"
#include "host/objects/Fields.h"

namespace host {

class JsonFields : public FieldList {
 public:
  // Finds what a text names: a scene object, a component or an asset of the type; none where there is nothing.
  using Finder = std::function<Object*(const std::string& name, const Type& type)>;

  // `where` begins every error.
  JsonFields(const Json& values, std::string where, Finder find);

  template <class T>
  void Read(T& thing) {
    thing.Fields(*this);
    Leave();
  }
  // For assets that are refused as a whole: the first error goes into `error`, and none into the log.
  void KeepError(std::string& error) { kept_ = &error; }

 protected:
  void Bool(const char* name, bool& value) override;
  void Whole(const char* name, int64_t& value, size_t bytes) override;
  void Choice(const char* name, int64_t& value, size_t bytes, const char* enumerators) override;
  void Double(const char* name, double& value) override;
  void Floats(const char* name, float* values, size_t count) override;
  void Turn(const char* name, Quat& value) override;
  void Text(const char* name, std::string& value) override;
  void Thing(const char* name, Object*& value, const Type& type) override;
  void Presence(const char* name, bool& present) override;
  bool Packed(const char* name, std::string& bytes, size_t itemSize, bool floats) override;
  bool Enter(const char* name) override;
  bool EnterClass(const char* name, const Type*& type, const Type& base) override;
  bool EnterList(const char* name, size_t& count) override;
  void Leave() override;
  void Complain(const char* name, std::string_view problem) const override;

 private:
  struct Level {
    const Json* json;
    std::vector<std::string_view> names;  // read so far
    size_t next = 0;                      // item of a list; how many of the names were there
  };
  const Json* Next(const char* name);
  const Json* Peek(const char* name) const;  // what Next would give

  std::vector<Level> levels_;
  std::string where_;
  Finder find_;
  std::string* kept_ = nullptr;
};

}  // namespace host
