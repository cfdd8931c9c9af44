#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/Component.h"

namespace host {

// Puts a pipeline in force when it wakes: for the first object of a game.
class PipelineChoice : public Component {
  DESCRIBE(PipelineChoice, Component)

 public:
  void Fields(FieldList& f) override { f("pipeline", pipeline_); }

 protected:
  void Awake() override {
    if (pipeline_) PipelineAsset::Use(pipeline_);
  }

 private:
  Ref<PipelineAsset> pipeline_;
};

REGISTER(PipelineChoice);

}  // namespace host
