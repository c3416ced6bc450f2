#include "layers.h"

#include "engine/enum_names.h"
#include "engine/templates.h"

namespace {

const bool setsLayerNames = [] {
  layerNames = std::span(enumNames<Layer::Name, Layer::count>).subspan(1);
  return true;
}();

}  // namespace
