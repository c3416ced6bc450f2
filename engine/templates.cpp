#include "tree.h"

Node templateNamed(std::string_view name) { return Tree::prototypes().find(name); }
