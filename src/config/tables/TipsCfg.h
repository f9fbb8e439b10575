#pragma once
#include "config/Table.h"

struct GoodsSourceRow {
	int id = 0;
	std::string name;
	int goodType = 0; // a GoodType
	std::string source; // text that describes a way to get such goods
};

struct GoodsSources {
	std::string name;
	std::vector<std::string> sources;
};

class TipsCfg : public Table<GoodsSourceRow> {
public:
	void load() override;
	const GoodsSources *getGoodsSourceCfgByType(int goodsType) const { return findRow(byType, goodsType); }

private:
	std::map<int, GoodsSources> byType;
};
