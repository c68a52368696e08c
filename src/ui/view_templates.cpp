/*
 * Keeps the register of view classes and their templates, which VIEW fills from static
 * initialisers and which is searched by exact type.
 */
#include "ui/view_templates.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/component.h"

namespace ui {

static std::vector<ViewTemplates::Entry>& Entries() {
  // Built on first use: Add() runs during static initialisation, whose order across source files
  // is not fixed.
  static std::vector<ViewTemplates::Entry> entries;
  return entries;
}

const std::vector<ViewTemplates::Entry>& ViewTemplates::All() { return Entries(); }

static const ViewTemplates::Entry* Find(std::type_index type) {
  const auto entry = std::ranges::find(Entries(), type, &ViewTemplates::Entry::type);
  return entry == Entries().end() ? nullptr : &*entry;
}

// The reference points into the vector, so it holds until the next Add().
const std::string& ViewTemplates::Of(const std::type_info& type) {
  if (const Entry* entry = Find(type)) return entry->path;
  throw std::runtime_error("no template for " + engine::ClassName(type));
}

bool ViewTemplates::Add(const std::type_info& type, std::string className, std::string path) {
  if (Find(type)) throw std::runtime_error(className + " has two templates");
  Entries().push_back({type, std::move(className), std::move(path)});
  return true;
}

}  // namespace ui
