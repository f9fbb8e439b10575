#pragma once
#include "engine/Layout.h"
#include <optional>

template <class Row> class List;

// The side panel of a boss fight that ranks the players by damage. It slides in from the left.
class HurtRank : public Node {
public:
	struct Line {
		int rank;
		std::string player_name;
		int64_t hurt;
		std::optional<int> hurt_rate; // share, in hundredths of a percent
	};

	// Takes the text keys of the button that shows and hides the panel.
	explicit HurtRank(const char *showKey = "worldboss.show_rankview", const char *hideKey = "worldboss.hide_rankview");

	void updateHurtRankList(const Line &own, std::vector<Line> lines);

	// The same for any message that contains such a ranking.
	template <class Message> void updateHurtRankList(const Message &message)
	{
		std::vector<Line> lines;
		for(auto &it : message.rank_list)
			lines.push_back({it.rank, it.player_name, it.hurt, it.hurt_rate});
		updateHurtRankList({message.rank, {}, message.hurt, message.hurt_rate}, std::move(lines));
	}

	void showRankView();
	void hideRankView();
	void onShowHideRankViewClick();

private:
	void slideInOrOut(bool visible);

	const char *const showTextKey, *const hideTextKey;
	std::shared_ptr<Layout> panel;
	List<Line> *list = nullptr;
	bool shown = false;
};
