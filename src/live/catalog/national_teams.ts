import { wordSet } from '../../titles/words/word_tables.ts';

/** How matches name them: "FRA - GER". */
export const NATIONAL_TEAMS = wordSet(`
  afg aia alb alg and ang arg arm aru asa atg aus aut aze bah ban bdi bel ben ber bfa bhr bhu bih blr blz bol bot bra
  brb bru bul cam can cay cgo cha chi chn civ cmr cod cok col com cpv crc cro cta cub cuw cyp cze den dji dma dom ecu
  egy eng eqg eri esp est eth fij fin fra fro gab gam gbr geo ger gha gib gnb gre grn gua gui gum guy hai hkg hon hun
  idn ina ind iri irl irn irq isl isr ita jam jor jpn kaz ken kgz kor kos ksa kuv kuw lao lat lba lbn lbr lca les lib
  lie ltu lux lva mac mad mar mas mda mdv mex mgl mkd mli mlt mne moz mri msr mtn mwi mya nam nca ncl ned nep nga nig
  nir nor nzl oma omn pak pan par per phi ple png pol por prk pur qat rou rsa rus rwa sam sco sdn sen sey sgp sin skn
  sle slo slv smr sol som srb sri ssd stp sud sui sur svk svn swe swz syr tah tan tca tga tha tjk tkm tls tog tpe tri
  tun tur uae uga ukr uru usa uzb van ven vgb vie vin vir wal yem zam zim
`);

/** Beside them "LAT" is Latin America, not Latvia. */
export const LATIN_AMERICAN_TEAMS = wordSet(
  'arg bol bra chi col crc cub dom ecu esa gua hon mex nca pan par per pur uru ven',
);
