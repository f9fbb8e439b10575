#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"

// Gives a member another post. The posts below the chief's are shown as hanging plates.
class UnionAppointo : public Screen<UnionAppointo> {
public:
	static constexpr const char *NAME = "UnionAppointo";
	explicit UnionAppointo(DATA_GUILD_MEMBER member) : member(std::move(member)) {}
	void initUI() override;
	ObjId whose() const { return member.id; }

private:
	void choose(int post);
	const DATA_GUILD_MEMBER member;
	int chosen = 0;
};
