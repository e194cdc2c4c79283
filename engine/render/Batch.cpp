/*
 * Keeps one process-wide list of submitted batches: Add appends without looking for duplicates,
 * and Remove drops every entry that points to the given batch.
 */
#include "engine/render/Batch.h"

namespace engine {

namespace {

std::vector<std::shared_ptr<Batch>>& Submitted() {
  static auto& batches = *new std::vector<std::shared_ptr<Batch>>();
  return batches;
}

}  // namespace

void Batches::Add(const std::shared_ptr<Batch>& batch) {
  Submitted().push_back(batch);
}

void Batches::Remove(const std::shared_ptr<Batch>& batch) {
  std::erase(Submitted(), batch);
}

const std::vector<std::shared_ptr<Batch>>& Batches::All() {
  return Submitted();
}

}  // namespace engine
