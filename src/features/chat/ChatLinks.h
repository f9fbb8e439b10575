#pragma once

class ChatLink;

enum class LinkPlace { line, strip };
// Opens the screen that a link leads to. The link is in a line of the chat or on the scrolling strip. Only screens from
// a fixed list can be opened, because any player can write a link.
void followLink(const ChatLink &link, LinkPlace place);
