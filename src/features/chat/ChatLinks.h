#pragma once

class ChatLink;

// Follows a link in the chat or on the scrolling strip. It can only open screens from a fixed list, never a path that a
// player has written.
enum class LinkPlace { line, strip };
void followLink(const ChatLink &link, LinkPlace place);
