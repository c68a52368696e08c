// The chat on the home HUD: a preview, and a page that slides in from the left. It only shows and submits; connection
// and messages belong to net::ChatManager.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/text_input.h"
#include "features/chat/chat_widgets.h"
#include "net/chat_manager.h"

namespace features {

// Each forbidden word becomes as many "*" as it has UTF-16 units.
std::string MaskForbiddenWords(std::string text);

class ViewChat : public net::ChatView {
 public:
  PART(engine::Widget, RootTotal, drawer);  // the page with its veil, and the part of it that slides
  PART(engine::Toggle, ToggleWorld, ToggleGuild);
  PART(engine::Button, ButtonUnfold, ButtonSubmit, buttonBeside);
  PART(engine::TextInput, Input);
  PART(WidgetChatChannel, worldChannelView, guildChannelView);
  PART(WidgetChatPreview, chatPreviewView);

  void Push(EChannel channel, const ProtoMessage& message) override;
  void Push(EChannel channel, const std::vector<ProtoMessage>& messages) override;
  void ClearChannelMessage(EChannel channel) override;

  void TryToggle();
  void Expand();
  void Unfold();  // despite its name: folds the page away
  void OnSubmitChat();

  void Created() override;

 private:
  WidgetChatChannel& ViewOf(EChannel channel) const;

  EChannel mCurrentChannel = EChannel::World;
};

}  // namespace features
