/*
 * Builds a notification's sentence as a list of pieces, so that names, other users' markup and
 * stars can each be displayed differently. Campaigns and direct messages carry their own text. For
 * the rest, `sentence` joins three parts in order: who acted, the words for shares, plans and
 * questions, and the words for other content. Each part returns an empty list or empty texts where
 * it has nothing to say, and empty pieces are dropped at the end. `mergeCampaign` must have run
 * before a campaign's sentence is built.
 */
import { truncate } from '../../core/general-utils.service';
import { htmlToText, sketchTitle } from '../../ui/texts';
import type { InteractionNotification } from './interaction-notification';

/** Part of a notification's sentence. With `markup`, the text may hold other users' formatting. */
export interface Piece {
  text: string;
  strong?: boolean;
  markup?: boolean;
  stars?: number;
  /** The text is a rating, followed by one star. */
  star?: boolean;
}

export interface SentenceContext {
  /** The content belongs to the user: "your drill" instead of "the drill". */
  personal: boolean;
  /** The notification is shown on the content's own page: "this drill", without its name. */
  objectPresent: boolean;
  /** Name of the plan's sport. */
  sessionSport: string;
  /** The signed-in user, who is also notified about plans of others. */
  userAccountId?: number;
}

/** Returns the parts of a notification's sentence in order. */
export function sentence(not: InteractionNotification, context: SentenceContext): Piece[] {
  if (not.contentType === 'PushCampaign')
    return [{ text: not.pushCampaign?.messageReplaced ?? '' }];
  if (not.contentType === 'DirectMessage' && not.directMessage) {
    // Keeps only the piece with the name and drops " has ", which gives "Anne Smith: Hello".
    // Without a sender the message stands alone, with no colon.
    const sender = actors(not).slice(0, 1);
    return [...sender, { text: (sender.length ? ': ' : '') + not.directMessage.message }];
  }
  const pieces = [...actors(not), ...about(not, context), ...content(not, context)];
  // A row of stars has an empty text, so `stars` must be checked too. A rating of 0 is dropped
  // here.
  return pieces.filter(({ text, stars }) => text || stars);
}

/**
 * Puts the user's first name into the message. The result is stored in the record, so this happens
 * only once.
 */
export function mergeCampaign(not: InteractionNotification, firstName: string | undefined): void {
  const campaign = not.pushCampaign;
  // Compares with undefined, because an empty merged message also counts as done.
  if (!campaign || campaign.messageReplaced !== undefined) return;
  const name = firstName?.trim();
  // With the name "Anne", "Hi |!firstName!|!" becomes "Hi Anne!". Without a name, the pattern also
  // takes the space before the marker, which gives "Hi!".
  const marker = name ? '|!firstName!|' : /\s*\|!firstName!\|/;
  // The replacement is a function because `replace` would interpret patterns such as "$&" in a
  // plain string.
  campaign.messageReplaced = campaign.message.replace(marker, () => name ?? '');
}

/** "ANNE VAN DER MEULEN-OOSTERHOUT" becomes "Anne Van Der Meulen-Oosterhout". */
const name = (text: unknown = '') =>
  String(text)
    .toLowerCase()
    .replace(/(^|[\s-])\p{L}/gu, (start) => start.toUpperCase());

function actors({
  interactionUsers = [],
  contentType,
  userAccount,
}: InteractionNotification): Piece[] {
  const users = interactionUsers.map((one) => one.userAccount);
  if (!users.length) return [];
  const follows = contentType === 'Following';
  const followed: Piece[] = [
    { text: 'Following', strong: true },
    { text: ` ${name(userAccount?.fullName)}` },
  ];
  if (users.length === 1) {
    const who = { text: name(users[0].fullName), strong: true };
    // Gives "Anne Smith is now Following Bob Jones", or "Anne Smith has " for the other parts to
    // continue.
    return follows ? [who, { text: ' is now ' }, ...followed] : [who, { text: ' has ' }];
  }
  const firsts = users.map(({ firstName }) => name(firstName));
  // Three users give "Anne, Bob and Cleo", four give "Anne & 3 others". Several users are listed
  // by first name, a single one by full name.
  const who =
    users.length > 3
      ? `${firsts[0]} & ${users.length - 1} others`
      : `${firsts.slice(0, -1).join(', ')} and ${firsts.at(-1)}`;
  return follows
    ? [{ text: who, strong: true }, { text: ' are now ' }, ...followed]
    : [{ text: who, strong: true }, { text: ' have ' }];
}

/** Returns the part after the users' names for shares, plans and questions. */
function about(not: InteractionNotification, context: SentenceContext): Piece[] {
  const { contentType, session, question } = not;
  const did = not.interactionType.name;
  const { personal, objectPresent, sessionSport, userAccountId } = context;
  const pieces: Piece[] = [];
  if (did === 'shared' || did === 'fake') {
    // On the plan's own page "this " is added further down, so "the " must be left out here.
    const hasArticle = contentType === 'SessionEntity' && objectPresent;
    pieces.push({ text: hasArticle ? ' shared ' : ' shared the ' });
  }
  if (contentType === 'SessionEntity') {
    // A missing author or user becomes NaN, which equals nothing, so the plan is then called "the"
    // and not "your".
    const isOwn = personal && Number(session?.authorId) === Number(userAccountId);
    const owner = isOwn ? 'your ' : 'the ';
    const verb = {
      rated: ` rated ${objectPresent ? '' : owner}`,
      commented: ` commented on ${objectPresent ? '' : owner}`,
    }[did];
    // Shares have no entry in the table, since their verb was added above. A plan of the user
    // rated 4 reads " rated your ", "Hockey session ", "Warm-up", " 4" and a star.
    if (verb) pieces.push({ text: verb });
    pieces.push({ text: `${objectPresent ? 'this ' : ''}${sessionSport} session ` });
    const title = truncate(session?.title, 30, true);
    if (!objectPresent) pieces.push({ text: title, strong: true });
    // A rating of 4.4 shows as 4. A missing one, or one that rounds to 0, shows nothing.
    const stars = Math.round(session?.userRating?.rating ?? 0);
    if (stars > 0) pieces.push({ text: ` ${stars}`, star: true });
  }
  const asked = { responded: 'answered', posted: 'asked' }[did];
  // Comments count here only for questions. Those on plans are handled above, and those on other
  // content in `content`.
  const commentedOn = did === 'commented' && contentType === 'Thread' ? 'commented on' : undefined;
  if (asked || commentedOn) {
    const sport = question?.sportName ?? '';
    pieces.push({ text: ` ${asked ?? commentedOn} ${objectPresent ? 'this' : 'the'} ` });
    if (!objectPresent) pieces.push({ text: sport, markup: true });
    pieces.push({ text: ' question ' });
    if (!objectPresent) pieces.push({ text: question?.title ?? '', strong: true });
  }
  return pieces;
}

/**
 * Whether the content may be the user's own. Whoever has commented on content of others is
 * notified of more comments, too. The server doesn't always name the author.
 */
function mayBeOwn(
  { answer, chalkBoard, contentType, interactionType }: InteractionNotification,
  { userAccountId }: SentenceContext,
): boolean {
  if (contentType === 'Practice' && interactionType.name === 'commented') return false;
  // The answer's author takes precedence over the sketch's. If neither is given, the content
  // counts as possibly the user's own.
  const author = answer?.creatorId ?? chalkBoard?.authorId;
  return author === undefined || Number(author) === Number(userAccountId);
}

/**
 * Types whose wording `actors` or `about` has already supplied. `content` adds nothing for them,
 * where other unhandled types get their raw type and action as text.
 */
const SPOKEN_FOR = ['Thread', 'Following', 'SessionEntity'];

function content(not: InteractionNotification, context: SentenceContext): Piece[] {
  const { personal, objectPresent } = context;
  const did = not.interactionType.name;
  // Being on the content's page outweighs ownership: "this", then "your", then "the".
  const article = objectPresent ? 'this ' : personal && mayBeOwn(not, context) ? 'your ' : 'the ';
  // Names are left out on the content's own page, where they would repeat what is in view, and
  // also if the record has none.
  const named = (text: string | undefined, more: Partial<Piece> = {}): Piece[] =>
    objectPresent || !text ? [] : [{ text, markup: true, ...more }];
  /** "added your Hockey drill Rondo as a favourite", "rated your Hockey drill Rondo ****" */
  const liked = (
    sport: string | undefined,
    kind: string,
    title: string | undefined,
    rating?: number,
  ) => {
    const object = [...named(sport), { text: ` ${kind} ` }, ...named(title, { strong: true })];
    if (did === 'addedFavourite')
      return [{ text: ` added ${article}` }, ...object, { text: ' as a favourite ' }];
    if (did === 'commented') return [{ text: ` commented on ${article}` }, ...object];
    if (did !== 'rated') return [];
    // The stars travel in a piece of their own, without text.
    return [{ text: ` rated ${article}` }, ...object, { text: '', stars: rating ?? 0 }];
  };

  switch (not.contentType) {
    case 'ForumMessage': {
      const verb = { accepted: ' accepted ', commented: ' commented on ' }[did];
      // An action without a verb shows the raw names, such as "ForumMessage rated".
      if (!verb) return [{ text: `${not.contentType} ${did}` }];
      const sport = named(not.answer?.thread?.sportName ?? not.answer?.sportName);
      const id = not.answer?.forumMessageId;
      // The id must exist, or else two missing ids would be equal and an answer would be called a
      // question.
      const isQuestion = !!id && id === not.question?.question?.forumMessageId;
      return [{ text: verb + article }, ...sport, { text: isQuestion ? ' question ' : ' answer ' }];
    }
    case 'RoleLink': {
      const texts: Record<string, string> = {
        added: ' invited you to join their MyTeam ',
        accepted: ' accepted your MyTeam invite ',
      };
      // Other actions give an empty text, which `sentence` removes.
      return [{ text: texts[did] ?? '' }];
    }
    case 'SessionFolder': {
      // Markup is stripped before cutting, so the piece is plain text and needs no `markup`.
      const text = truncate(htmlToText(not.sessionFolder?.folderName ?? ''));
      return [{ text: ' session folder ' }, { text, strong: true }];
    }
    case 'PracticeRating': {
      if (did !== 'commented') return [];
      // In a user's own list this reads "commented on your rating of the Hockey drill Rondo". On
      // the drill's page it is "commented on this drill".
      const rating = personal && !objectPresent ? 'your rating of the ' : article;
      const { practice } = not;
      return [
        { text: ` commented on ${rating}` },
        ...named(practice?.sportName),
        { text: ' drill ' },
        ...named(practice?.practiceTitle, { strong: true }),
      ];
    }
    case 'CustomPractice': {
      const { chalkBoard: sketch } = not;
      const title = sketchTitle(sketch?.title, sketch?.description);
      return liked(
        sketch?.sportDetail?.sportName,
        sketchType(sketch),
        title,
        sketch?.userRating?.rating,
      );
    }
    case 'Practice': {
      const { practice } = not;
      // The name is read from a different field for ratings than for the other actions.
      const title = did === 'rated' ? practice?.practiceTitle : practice?.title;
      return liked(practice?.sportName, 'drill', title, practice?.userRating?.rating);
    }
  }
  return SPOKEN_FOR.includes(not.contentType) ? [] : [{ text: `${not.contentType} ${did}` }];
}

function sketchType(sketch: InteractionNotification['chalkBoard']): string {
  if (sketch?.customType === 'UVID') return 'video';
  if (sketch?.customType === 'ANIM') return 'animation';
  // The video flag matters only for "CHLK", so an animation stays one even if the flag is set. An
  // unknown type or a missing record is called a sketch.
  return sketch?.customType === 'CHLK' && sketch.hasYouTubeVideo ? 'web video' : 'sketch';
}
