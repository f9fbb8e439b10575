#pragma once
#include "features/role/FunctionStrip.h"
#include "net/messages/pt_13.h"
#include "ui/Screen.h"

// Another player's profile: his figure, and a page each for attributes, skills, mount, sacred weapons, equipment and
// generals.
class OtherPlayerUI : public Screen<OtherPlayerUI> {
public:
	static constexpr const char *NAME = "OtherPlayerUI";
	explicit OtherPlayerUI(const PlayerProfile &reply) : player(reply) {}

	void initUI() override;

private:
	void initHeader();
	void initRole();
	void initSkills();
	void initMount();
	void initSacredWeapons();
	void initEquipment();
	void initGenerals();
	template <class Row>
	void initPagedList(const char *nodeName, const std::string &buttonSuffix, int rowsPerPage, std::vector<Row> rows,
					   void (*render)(ListItem &cell, const Row &row));
	void showPage(int functionId);

	const PlayerProfile player;
	std::optional<FunctionStrip> strip;
};
