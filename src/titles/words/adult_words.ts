import { wordSet } from './word_tables.ts';

/** Beside "sex" or "adult" they say that a film is for adults; alone they say nothing. */
export const EXPLICIT_WORDS = wordSet(`
  anal oral orgy orgies orgie orgien partouze gangbang threesome trio bukkake creampie cum cumshot cumshots blowjob
  blowjobs handjob squirt facial fuck fucks fucked fucking fucker ass asses butt butts booty pussy cock cocks dick
  dicks tits boobs busty bbw nude naked topless horny kinky naughty nasty dirty wild hot hottest hard hardest extreme
  lesbian lesbians lesbo gay shemale shemales ladyboy tranny trans interracial ebony latinas blondes amateur amateurs
  teen teens wife wives housewife housewives cougar cougars mature matures granny mom moms stepmom stepmother
  stepsister stepdaughter stepson stepdad nurse nurses maid secretary schoolgirl schoolgirls student teacher
  babysitter roommate neighbor neighbour slut sluts whore whores hooker hookers escort escorts nympho nymphos
  nymphomaniac swinger swingers swapping cuckold slave slaves bondage bdsm fetishes domination massage orgasm orgasms
  voyeur webcam toy toys dildo lingerie stockings casting party parties parody compilation uncensored playmates babes
  bitch bitches night nights stars entertainment club office group magazine stories addict addicts addicted cheating
  hungry machine therapist rated vol volume public virgin virgins groupe anale orale amatrice amatrices lesbienne
  lesbiennes salope salopes cochonne cochonnes coquine coquines chaude chaudes chaud vicieuse vicieuses suceuse
  suceuses baise baisee baiseuse baiseuses sodomie sodomisee libertin libertine libertines libertinage echangiste
  echangistes voisine voisines infirmiere infirmieres secretaire etudiante etudiantes beurette beurettes nue nues
  seins fesses torride torrides orgasme orgasmes debutante debutantes geil geile geiler geiles ficken fick fickt nackt
  nackte hausfrau hausfrauen nachbarin versaut versaute titten luder pleasure pleasures plaisir plaisirs taboo tabou
  pervert perverts perverse submission soumission soumise soumises esclave esclaves rough wet pov jav titty stepbro
  doll dolls kamasutra tantra tantric tapes
`);

/** What names of groups for adults hold, in the languages of panels and by who makes the films. */
export const ADULT_GROUP_WORDS = wordSet(`
  xxx xrated ratedx porn p0rn porr adult adlt erot seks sesso hentai nsfw nude naked hardcore softcore fetish milf
  mature redlight afterdark bluefilm bluemovie onlyfans playboy hustler penthouse dorcel brazzers bangbros blacked
  vixen erwachsen volwassen voksn voksen vuxn vuxen aikui dorosl dospel felnott odrasl yetiskin rritur suaugus pieaug
  taiskasvan dewasa nguoilon fullord mineurs mayores minori cinex pr0n coquin libertin naughty shemale bdsm camgirl
  realitykings digitalplayground evilangel jacquie tushy teamskeet mofos faketaxi fakehub xnxx xhamster xvideos redtube
`);
