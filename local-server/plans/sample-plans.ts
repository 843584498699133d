/** A plan of the public library. `drills` names its drills by title, with their minutes. */
export interface PublishedPlan {
  /**
   * A plan carries no id and no date. Its place in the sport's list alone tells how new it is, so
   * moving an entry changes more than the look of the list. sampleRatingsOf also works from that
   * place: index 0 takes the first row of stars, and index 13 starts again with the same row
   * because there are thirteen rows. For hockey, the index picks the comments as well. A plan
   * inserted at the top therefore shifts the stars and comments of all plans below it.
   */
  title: string;
  /** One or two sentences for lists. */
  story: string;
  /** What the players should be able to do afterwards. */
  goals: string;
  /**
   * The pairs are in the order of the session, and the same drill may appear in many plans with
   * different minutes: 'Rebound Alley' takes 12 in one hockey plan and 15 in another. The compiler
   * checks only that the first element is a string, so a misspelt title still compiles. Number
   * prefixes as in '001 Push and Glide' belong to the title. There is no field for the total, so
   * it has to be added up: the first hockey plan has 10 + 15 + 15 + 20 = 60 minutes, which fits
   * the hour in its story. When minutes change, check the texts that mention a length.
   */
  drills: [title: string, minutes: number][];
  /** Name of a sample PDF that contains the whole plan. Such a plan has no page of its own. */
  document?: string;
}

/**
 * Keeps each entry of the table below on one line. The first three arguments are all strings, so
 * swapping story and goals compiles and shows up only in the texts. The rest parameter gathers the
 * remaining pairs into drills: 'Corners, Both Ends' passes three pairs and gets an array of three,
 * in that order. With no pairs, drills would be an empty array, not undefined. The helper can't
 * set document. 'Warm-Up Routines' therefore spreads the result into a new object and adds the
 * name there; its 6 + 8 + 6 minutes make the twenty that its goals mention.
 */
const plan = (
  title: string,
  story: string,
  goals: string,
  ...drills: PublishedPlan['drills']
): PublishedPlan => ({ title, story, goals, drills });

/** By sport, newest first. */
export const publishedPlans: Record<string, PublishedPlan[]> = {
  Hockey: [
    plan('Passes That Beat a Press', 'An hour for sides that lose the ball in their own half. Short, long, and once over the top.', 'Find the free defender within three passes.', ['Gates Race', 10], ['Around the Back', 15], ['Over the Press', 15], ['End-Zone Targets', 20]),
    plan('First Touch, Second Thought', 'Everybody receives two hundred balls. The game at the end shows who looked up.', 'Take the ball away from pressure with the first touch.', ['Four-Corner Push Passing', 10], ['Open Side, Reverse Side', 12], ['First Touch Away', 13], ['Four Bumpers', 20]),
    plan('Sixty Minutes in the Circle', 'Finishing with a goalkeeper who works as hard as the strikers.', 'Shoot within two touches and follow every shot.', ['Rebound Alley', 12], ['Quick Release from the Top', 12], ['Lead and Lay Off', 16], ['Give and Go into the Circle', 20]),
    plan('Corners, Both Ends', 'Half the session attacks, half defends, then they swap. Bring masks.', 'One straight shot and one slip that everybody knows by heart.', ['Inject, Trap, Strike', 15], ['Slip Left', 15], ['First Runner, Second Runner', 25]),
    plan('Two Against One Evening', 'The situation that decides most attacks, from a quiet start to a race against the clock.', 'Draw the defender before the pass.', ['Left, Right, Gone', 10], ['Square or Through?', 15], ['Two Against One Recovery', 20], ['Five Against Two', 15]),
    plan('Keeper and Friends', 'For once the goalkeeper sets the pace, and the field players serve.', 'Set the feet before the shot, clear wide after it.', ['Post to Post', 15], ['Clear and Reset', 10], ['Rebound Alley', 15], ['Quick Free Hit', 20]),
    plan('Cold Night, Quick Feet', 'Nobody stands for longer than half a minute. Made for January.', 'Stay low and keep the ball close at speed.', ['Numbers in Motion', 10], ['Zig-Zag under Pressure', 10], ['Wall Passes down the Line', 15], ['Channel and Tackle', 15]),
    plan('Out of Your Own Half', 'From the restart to the circle in three passes, first slowly and then against a clock.', 'Know the next pass before the ball arrives.', ['Triangle, Pass and Follow', 10], ['Out from the Defensive Free Hit', 20], ['Back to Front in Three', 20]),
    plan('The Half-Turn Hour', 'Players who receive with their back to goal see half a pitch. This gives them the other half.', 'Open the hips before the ball comes.', ['On the Half-Turn', 12], ['First Touch Away', 12], ['Third Player Run', 16], ['Four Bumpers', 20]),
    plan('Third Player Thursday', 'Two players pass, a third one scores. It takes an evening, and then it takes a season.', 'Start the run when the lay-off is played, not before.', ['The Y', 12], ['Third Player Run', 18], ['Give and Go into the Circle', 20]),
    plan('Reverse Side Without Fear', 'Most of them would rather run around the ball. After this they know what the flat stick is for.', 'Receive and pass on the left without turning the feet.', ['Open Side, Reverse Side', 15], ['Flat Stick, Left Side', 15], ['Zig-Zag under Pressure', 10], ['Around the Back', 15]),
    plan('Treasure for Under-Tens', 'Sixteen balls, sixteen children and no queue. The gates are treasure chests, if anybody asks.', 'Keep the ball close, look up, find a free gate.', ['Numbers in Motion', 10], ['Gates Race', 15], ['Left, Right, Gone', 10]),
    plan('Free Hits Are Gifts', 'Seven of ten are played back to where they came from. Here are three better ideas.', 'Take it within three seconds, or make them move first.', ['Quick Free Hit', 15], ['Out from the Defensive Free Hit', 20], ['Slip Left', 15]),
    plan('Strikers Are Made on Tuesdays', 'Forty shots each, half of them with tired legs. Goalkeepers in pairs, please.', 'One touch to set, one to shoot, and on to the rebound.', ['Lead and Lay Off', 15], ['Quick Release from the Top', 15], ['Rebound Alley', 15], ['Give and Go into the Circle', 15]),
    plan('Defend the Channel', 'One line, one partner, one decision. The tackle comes last, and often it is not needed.', 'Show them the sideline and wait for the bad touch.', ['Left, Right, Gone', 10], ['Channel and Tackle', 20], ['Two Against One Recovery', 20]),
    { ...plan('Warm-Up Routines', 'Three routines on one sheet, for the inside of the equipment shed’s door.', 'Warm in twenty minutes, whatever the weather.', ['Numbers in Motion', 6], ['Five Against Two', 8], ['Give and Go into the Circle', 6]), document: 'warm-up-routines' },
    plan('Long Ball, Soft Hands', 'Distance is the easy half. Somebody has to stop it as well.', 'Hit through the ball, and give with the trap.', ['Long Hit, Soft Trap', 20], ['Hit on the Run', 15], ['End-Zone Targets', 20]),
    plan('Pass, Move, Breathe', 'A calm evening after a loud weekend. Everybody passes all the time, nobody sprints.', 'Never stand where you passed from.', ['Around the Clock', 15], ['Wall Passes down the Line', 15], ['Triangle, Pass and Follow', 15]),
    plan('Keep It in the Rain', 'A wet pitch and a smaller square. They learn more from the puddles than from you.', 'Two touches, then the ball is somewhere else.', ['Four-Corner Push Passing', 10], ['Five Against Two', 20], ['Four Bumpers', 20]),
    plan('Four Ways Past a Defender', 'Through, round, over, and with a friend. They choose their favourite and teach it to a partner.', 'Change pace after the move, not during it.', ['Zig-Zag under Pressure', 10], ['Left, Right, Gone', 15], ['Square or Through?', 15], ['Two Against One Recovery', 15]),
    plan('Sixteen Players, One Coach', 'Four stations that run by themselves once the cones are out. You walk, watch and praise.', 'Change stations within thirty seconds.', ['Four-Corner Push Passing', 12], ['Gates Race', 12], ['Rebound Alley', 12], ['Wall Passes down the Line', 12]),
    plan('The Last Ten Minutes', 'One goal up, ten minutes left, tired heads. Practised often enough, it becomes boring.', 'Keep the ball in their corner, and restart slowly.', ['Around the Back', 15], ['Quick Free Hit', 10], ['Back to Front in Three', 25]),
    plan('Half-Term Rust', 'Two weeks without a stick show. Twenty minutes later they don’t.', 'Find the feeling for the ball again before the game begins.', ['Numbers in Motion', 10], ['Four-Corner Push Passing', 15], ['The Y', 10], ['End-Zone Targets', 20]),
    plan('Both Wings, Please', 'Everything used to go down the right. Here only goals from the left count double.', 'Switch sides with two passes, not with five.', ['Flat Stick, Left Side', 10], ['Around the Back', 20], ['Over the Press', 10], ['End-Zone Targets', 20]),
    plan('First Evening of the Season', 'New faces, old sticks. Everybody learns twelve names and scores at least once.', 'Call a name with every pass.', ['Around the Clock', 15], ['Gates Race', 15], ['Five Against Two', 15], ['Four Bumpers', 15]),
  ],
  Netball: [
    plan('Shooters First', 'The whole team feeds, two players shoot, and everybody has a turn.', 'Land balanced and shoot within three seconds.', ['One-Two Landing', 10], ['Catch, Turn and Shoot', 20], ['Feeding round the Circle', 20]),
    plan('Win Your Centre Pass', 'Ten centre passes decide a tight match. Here are fifty.', 'Hold, then drive into the space that the decoy leaves.', ['One-Two Landing', 10], ['Split the Centre Pass', 25], ['Feeding round the Circle', 15]),
    plan('Hard to Pass', 'Arms, distance and patience, with as little running as possible.', 'Recover to 0.9 m at once, and only then reach.', ['Hands over the Ball', 20], ['Split the Centre Pass', 20], ['Catch, Turn and Shoot', 15]),
    plan('Back After the Break', 'A gentle first evening: feet, hands, and a game that finds its own pace.', 'Remember the landing before the season does.', ['One-Two Landing', 15], ['Hands over the Ball', 15], ['Feeding round the Circle', 20]),
    plan('Circle Defenders’ Hour', 'The two at the back get all the attention they never ask for.', 'Touch or delay every feed.', ['Hands over the Ball', 15], ['Feeding round the Circle', 25], ['Catch, Turn and Shoot', 15]),
    plan('Fast Ball, Still Feet', 'Speed in the air, calm on the ground.', 'Pass before the second step.', ['Split the Centre Pass', 20], ['One-Two Landing', 10], ['Feeding round the Circle', 20]),
    plan('Seven Bibs, Seven Jobs', 'Everybody plays every position for five minutes. The quiet ones turn out to be centres.', 'Know where your team-mates may not go.', ['One-Two Landing', 10], ['Split the Centre Pass', 20], ['Hands over the Ball', 10], ['Feeding round the Circle', 15]),
  ],
  Football: [
    plan('The Third Player Scores', 'One idea in three sizes, until they see it in a match.', 'Run when the lay-off is played.', ['Slalom with the Ball', 10], ['Find the Third Player', 20], ['Wide, Cross, Three Runs', 20]),
    plan('Win It Back in Five', 'Pressing without endless running: three signs and one word.', 'Press together or not at all.', ['One Against One, Four Goals', 15], ['Press on the Bad Touch', 25], ['Find the Third Player', 15]),
    plan('Start with the Keeper', 'For teams that kick it long because they have never tried anything else.', 'Offer the keeper three ways out.', ['Slalom with the Ball', 10], ['Out from the Keeper', 25], ['Press on the Bad Touch', 20]),
    plan('A Ball Each', 'Under-tens, twelve balls, no queue.', 'Both feet, head up.', ['Slalom with the Ball', 15], ['One Against One, Four Goals', 20], ['Find the Third Player', 15]),
    plan('Crosses for Monday', 'Wingers cross, everybody else learns to arrive late.', 'Three runs, three heights, one voice.', ['Wide, Cross, Three Runs', 25], ['Find the Third Player', 15], ['One Against One, Four Goals', 10]),
    plan('Small Pitch, Big Decisions', 'What to do with a third of a pitch and sixteen players.', 'Look before you receive.', ['One Against One, Four Goals', 15], ['Out from the Keeper', 15], ['Press on the Bad Touch', 20]),
  ],
  Rugby: [
    plan('Ball to the Wing', 'Straight running and early hands, then one trick to make a gap.', 'Three passes without a step sideways.', ['Hands along the Line', 20], ['Loop and Extra Player', 20], ['Two In, One Away', 15]),
    plan('Safe in Contact', 'For the first weeks with tackles. Slow is the whole idea.', 'Head behind, arms round, eyes open.', ['Tackle from the Knees', 25], ['Two In, One Away', 20], ['Hands along the Line', 10]),
    plan('Chase Like One', 'Kicks are only as good as the line behind them.', 'Nobody ahead, nobody late.', ['Hands along the Line', 15], ['Kick, Chase, Connect', 25], ['Tackle from the Knees', 10]),
    plan('Three-Second Rucks', 'Quick ball for your number nine.', 'First one clears, second one guards.', ['Tackle from the Knees', 10], ['Two In, One Away', 25], ['Loop and Extra Player', 15]),
    plan('Backs and Forwards Together', 'No split groups. Everybody passes, everybody hits a bag.', 'Know the other half’s job.', ['Hands along the Line', 15], ['Two In, One Away', 20], ['Kick, Chase, Connect', 15]),
    plan('Three Make Four', 'One move, practised until it needs no call.', 'Hold the defender, then give.', ['Loop and Extra Player', 30], ['Kick, Chase, Connect', 15], ['Hands along the Line', 10]),
  ],
  Cricket: [
    plan('Nets with a Purpose', 'Every ball has a score, so nobody bowls the forty-third just to be done.', 'Hit one length six times.', ['Six Balls, One Length', 25], ['Drive through the Gate', 25]),
    plan('Saving Ten Runs', 'An evening of fielding that they ask for again.', 'Attack the ball and back up the throw.', ['Attack the Stumps', 25], ['Under the High Ball', 20]),
    plan('Along the Ground', 'Batting for players who get out caught.', 'Head over the ball.', ['Drive through the Gate', 30], ['Attack the Stumps', 15]),
    plan('April Hands', 'Soft balls first, hard ones when fingers are warm.', 'Call once, loudly.', ['Under the High Ball', 20], ['Attack the Stumps', 15], ['Six Balls, One Length', 15]),
    plan('Two Nets, Sixteen Players', 'How to keep everybody busy with little room.', 'Bat for six balls, not for sixty.', ['Six Balls, One Length', 20], ['Drive through the Gate', 20], ['Under the High Ball', 15]),
    plan('The Day Before the Match', 'Short, sharp, and home before dark.', 'Finish on a good one.', ['Attack the Stumps', 15], ['Drive through the Gate', 15]),
  ],
  Basketball: [
    plan('Two-Player Game', 'Screens without shoving, reads without shouting.', 'Wait for the screen and see three answers.', ['Five Spots, Ten Makes', 15], ['Pick and Roll, Three Answers', 25], ['Close Out and Stay', 15]),
    plan('Own the Rebound', 'Most points in youth games come from second shots. Take them away.', 'Find a body before you find the ball.', ['Close Out and Stay', 15], ['Box Out, Then Jump', 20], ['Three-Player Weave', 15]),
    plan('Run, Run, Lay-Up', 'A fast evening for a side that likes to walk.', 'Five passes, no dribble.', ['Three-Player Weave', 20], ['Five Spots, Ten Makes', 15], ['Pick and Roll, Three Answers', 15]),
    plan('Shooters’ Breakfast', 'Forty-five minutes before school, four hundred shots.', 'The same follow-through every time.', ['Five Spots, Ten Makes', 30], ['Three-Player Weave', 10]),
    plan('Stops Win Games', 'Three in a row, or stay in.', 'Chop the last three steps.', ['Close Out and Stay', 25], ['Box Out, Then Jump', 20]),
    plan('First Practice Together', 'New names, simple rules, quick success.', 'Talk on every pass.', ['Three-Player Weave', 15], ['Five Spots, Ten Makes', 15], ['Box Out, Then Jump', 15]),
  ],
  Tennis: [
    plan('Patience, Then Power', 'Twenty in a row before anybody may win a point.', 'Keep the ball deep with height.', ['Spider', 10], ['Cross-Court to Twenty', 25], ['Serve Plus One', 20]),
    plan('Come to the Net', 'For baseliners who have a volley and never show it.', 'Split when the other hits.', ['Cross-Court to Twenty', 15], ['Approach, Split, Volley', 30]),
    plan('The First Two Shots', 'Half of all points are over by then.', 'Plan the second shot before the toss.', ['Serve Plus One', 30], ['Approach, Split, Volley', 15]),
    plan('Fast Feet Friday', 'Short, tiring and strangely popular.', 'First step early, last step short.', ['Spider', 15], ['Approach, Split, Volley', 20], ['Cross-Court to Twenty', 15]),
    plan('Four on a Court', 'Nobody waits longer than a minute.', 'Play your ball, then move.', ['Cross-Court to Twenty', 20], ['Serve Plus One', 20]),
    plan('Match Tomorrow', 'Confidence in forty minutes.', 'Leave with a serve you trust.', ['Cross-Court to Twenty', 15], ['Serve Plus One', 20]),
  ],
  Swimming: [
    plan('Long and Calm', 'Technique for a front crawl that lasts more than four lengths.', 'Three strokes fewer on every length.', ['001 Push and Glide', 10], ['002 Kick on the Side', 10], ['003 Catch-Up', 15]),
    plan('Elbows Up', 'Three exercises for one joint.', 'Enter in front of the shoulder.', ['004 Fingertip Drag', 15], ['005 One Arm', 10], ['008 Closed Fists', 15]),
    plan('Hold the Pace', 'For swimmers who start every set like a final.', 'Finish faster than you began.', ['007 Three, Five, Seven', 15], ['009 Descending Fifties', 25], ['010 Build to the Wall', 10]),
    plan('Walls Are Free Speed', 'Turns and starts only. Tired legs, happy watches.', 'Streamline off every wall.', ['001 Push and Glide', 10], ['Tumble Turn in Four Steps', 25], ['Explode off the Block', 15]),
    plan('Feel for the Water', 'A quiet hour after a loud weekend.', 'Press with the forearm.', ['006 Scull in Front', 15], ['008 Closed Fists', 15], ['003 Catch-Up', 15]),
    plan('Sprint Club', 'Short and fast, with long rests.', 'Hit the wall on a full stroke.', ['Explode off the Block', 20], ['010 Build to the Wall', 20]),
  ],
  'Ice Hockey': [
    plan('Edges and Speed', 'Skating first, pucks later.', 'Bend the knees until the end.', ['Figure Eight on the Edges', 20], ['Horseshoe', 25]),
    plan('Low Zone Attack', 'Keep the puck for a whole shift.', 'After the pass, go to the net.', ['Horseshoe', 15], ['Cycle Low', 30]),
    plan('Defend the Blue Line', 'One against one until the gap is right.', 'Step up early.', ['Figure Eight on the Edges', 10], ['Close the Gap', 25], ['Cycle Low', 15]),
    plan('Half the Ice', 'Thirty players, one zone, no complaints.', 'Work for twenty-five seconds.', ['Figure Eight on the Edges', 15], ['Cycle Low', 25]),
    plan('Flow and Finish', 'Everybody skates, both keepers work.', 'Shoot in stride.', ['Horseshoe', 30], ['Close the Gap', 15]),
    plan('Sunday Morning', 'Gentle legs, quick hands.', 'Look up before you pass.', ['Figure Eight on the Edges', 15], ['Horseshoe', 15], ['Cycle Low', 15]),
  ],
}; // prettier-ignore
