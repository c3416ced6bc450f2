// The layers of the screen, from bottom to top. Use them with node.setLayer(Layer::hints), or layer="hints" in templates.
// Windows need no layer: each lies above those opened before it. To put a part above its neighbours, raise it with
// node.raise(1) or layer="+1".
#pragma once

namespace Layer {

enum Name {
  parent,  // the layer of the parent
  ground,
  underDice,  // effects below the dice
  board,
  dice,  // dice and monsters
  shots,
  effects,
  console,  // the player's buttons in battles
  hints,    // banners, lessons and effects over the console
  menu,     // the bar at the bottom of the lobby
  finger,   // shows new players which button to tap in the lobby
  purse,    // the bar at the top of the lobby
  windows,
  overlay,  // flying goods, lines of news, the curtain
  waiting,
  questions,
  busy,
  dark,   // darkens everything but what a lesson points at
  lit,    // what the lesson points at
  guide,  // the character who explains it
  touches,
  count
};

}  // namespace Layer
