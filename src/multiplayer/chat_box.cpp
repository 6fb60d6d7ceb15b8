#include "multiplayer/chat_box.h"

#include "shell/controls/shell_text_field.h"

ChatBox::ChatBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_TextBox(result, id, block, std::move(callback), action)
{ }

ChatBox::~ChatBox() = default;

void ChatBox::AddLine(const NetPlayer*, Kind, std::string_view, bool) { }
