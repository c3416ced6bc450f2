#include "identity_dialogue.h"

#include "engine/text_input.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"

void askForIdentity(const identity::Provider& provider, identity::Provider::Done done) {
  using identity::Outcome;
  const Node box = ProcessButton::GetPrefabs("Defalut/Prefabs/WhoAreYou");
  box.text("Company", provider.name());
  const auto name = box.find("Name").get<TextInput>();
  name->focus();
  const auto answer = [=](Outcome outcome) {
    if (outcome == Outcome::success && name->value().empty()) return;
    const std::string account = name->value();
    destroy(box);
    done(outcome, account);
  };
  for (const auto& [button, outcome] :
       {std::pair("Yes", Outcome::success), std::pair("No", Outcome::canceled), std::pair("Fail", Outcome::failed)})
    ProcessButton::onClick(box.find(button), [=] { answer(outcome); });
  name->onSubmit = [=] { answer(Outcome::success); };
}
