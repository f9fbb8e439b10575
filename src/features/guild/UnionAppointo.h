#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"

// Gives a member another post. The posts below the chief's are shown as hanging plates.
class UnionAppointo : public Screen<UnionAppointo> {
public:
	static constexpr const char *NAME = "UnionAppointo";
	explicit UnionAppointo(DATA_GUILD_MEMBER member) : member(std::move(member)) {}
	void initUI() override;
	ObjId getMemberId() const { return member.id; }

private:
	void selectPost(int post);
	const DATA_GUILD_MEMBER member;
	int selectedPost = 0;
};
