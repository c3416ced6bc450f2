// What lies above what on the whole screen, the lowest first: node.setLayer(Layer::hints), and layer="hints" in templates.
// Windows need none: each lies above those that were opened before it. A part that must lie above its neighbours is raised
// instead: node.raise(1), layer="+1".
#pragma once

namespace Layer {

enum Name {
  parent,  // none of its own
  ground,
  underDice,  // effects
  board,
  dice,  // and monsters
  shots,
  effects,
  console,  // what the player fights with
  hints,    // banners, lessons and effects over the console
  menu,     // the lobby's bar below
  finger,   // leads a new player to the lobby's buttons
  purse,    // the lobby's bar above
  windows,
  overlay,  // flying goods, lines of news, the curtain
  waiting,
  questions,
  busy,
  dark,   // around what a lesson points at
  lit,    // that itself
  guide,  // who explains it
  touches,
  count
};

}  // namespace Layer
