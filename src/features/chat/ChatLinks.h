#pragma once

class ChatLink;

// What a tap on a link does, in a line of chat or on the scrolling strip. It opens one of the screens that a link may
// name, never a path or anything else that somebody typed.
enum class LinkPlace { line, strip };
void followLink(const ChatLink &link, LinkPlace place);
